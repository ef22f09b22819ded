import { appTranslator } from '@/i18n/translator';

import { createCardTranslator, type Translate } from './context';
import {
  getOptionNewSymbol,
  isCallOption,
  isFerrix,
  isOption,
  optionIsExpired,
  parseFerrixSymbol,
  parseName,
  parseOptionSymbol,
} from './optionSymbols';

const t = createCardTranslator(appTranslator.getFixedT('en') as unknown as Translate);

beforeEach(() => jest.useFakeTimers({ now: new Date(2026, 0, 17, 15, 59) }));
afterEach(() => jest.useRealTimers());

test.each([
  ['AAPL  260117C00150000|OSUSL', 'Over 150 · 01/17', 'Buy at 150 · 01/17', 'CALL 260117 150'],
  ['AAPL  270319P00042500|OSUSS', 'Below 42.5 · 27/03/19', 'Buy at 42.5 · 27/03/19', '-PUT 270319 42.5'],
  ['F     251219C00000125|OSUSS', 'Over 0.125 · 25/12/19', 'Buy at 0.125 · 25/12/19', '-CALL 251219 0.125'],
])('words the symbol %s', (symbol, ...texts) => {
  expect([parseOptionSymbol(symbol, t), parseFerrixSymbol(symbol, t), getOptionNewSymbol(symbol)]).toEqual(texts);
});

test('an option has 27 characters, a Ferrix product any number', () => {
  const short = 'AAPL  260117C00150000|OSUS';
  expect([isOption(short), isCallOption(short), isFerrix(short), isOption(`${short}S`)]).toEqual([
    false,
    false,
    true,
    true,
  ]);
});

test('an option expires at four in the afternoon', () => {
  expect(optionIsExpired('AAPL  260117C00150000|OSUSL')).toBe(false);
  jest.advanceTimersByTime(61_000);
  expect(optionIsExpired('AAPL  260117C00150000|OSUSL')).toBe(true);
});

test.each([
  ['Tesla Ferrix', 'Tesla Trovana'],
  ['Ferrix Tesla', 'Ferrix Tesla'],
  ['Ferrix Tesla Ferrix', 'Trovana Tesla Ferrix'],
  [undefined, undefined],
])('shows the product name %s as %s', (name, shown) => {
  expect(parseName({ name, t })).toBe(shown);
});
