import {
  formatChangePercent,
  formatSymbolPriceLine,
  getChangeTone,
  readChangePercent,
  resolveCardDisplayName,
} from './quoteTexts';

test.each([
  [-1.234, '-1.23%', 'down'],
  [-0.004, '-0.00%', 'down'],
  ['0', '+0.00%', 'up'],
  [0, '--', 'neutral'],
  ['', '--', 'neutral'],
  ['n/a', '--', 'neutral'],
])('shows the change %j as %s', (sent, text, tone) => {
  const change = readChangePercent(sent);
  expect([formatChangePercent(change), getChangeTone(change, false)]).toEqual([text, tone]);
});

test.each([
  [' HK$ 1,234.5', '1234.50'],
  ['$', '0.00'],
  [0, '0.00'],
  ['HK$0.035', '0.04'],
  [0.5, '0.50'],
  [0.0042, '0.0042'],
  [0.000001234, '0.00000123'],
  [0.99996, '1.00'],
  ['¥1,2x', '1,2x'],
  [null, ''],
])('shows the price %j as %j', (price, text) => {
  expect(formatSymbolPriceLine(price, 'USD', false)).toBe(text);
});

test.each([
  ['', false, '--'],
  ['Twelve chars', false, 'Twelve chars'],
  ['Thirteen char', false, 'SYM'],
  ['七个汉字的名字', true, 'SYM'],
])('shows the name %j (Chinese: %s) as %s', (name, isChinese, text) => {
  expect(resolveCardDisplayName(name, 'SYM', isChinese)).toBe(text);
});
