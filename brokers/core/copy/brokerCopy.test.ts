import { brokerNamesCopy, getBrokerCopy } from './brokerCopy';
import { en } from './en';
import { zhHans } from './zhHans';
import { zhHant } from './zhHant';

const shape = (value: unknown): unknown =>
  typeof value === 'string'
    ? (value.match(/\{\w+\}/g) ?? []).sort()
    : Object.entries(value as object).map(([key, inner]) => [key, shape(inner)]);

test('all tables have the same keys and placeholders', () => {
  expect([shape(zhHans), shape(zhHant)]).toEqual([shape(en), shape(en)]);
});

test.each([
  ['en', 'mine.count', { n: 0 }, '0 accounts'],
  ['ko', 'panel.revokeMany', { name: '$&' }, 'This also disconnects {count} accounts under $&.'],
  ['zh-HK', 'accountName', { name: '' }, ' 帳戶'],
  ['zh', 'diag.holdingsValue', { n: 3 }, '3 只'],
  ['en', 'brief.benefits', undefined, 'brief.benefits'],
  ['en', 'panel.constructor.name', undefined, 'panel.constructor.name'],
])('%s: %s', (locale, key, params, text) => {
  expect(getBrokerCopy(locale)(key, params)).toBe(text);
});

test('names are joined as the language does it', () => {
  expect(brokerNamesCopy(getBrokerCopy('zh-CN'), 'promo', [{ name: 'A' }, { name: 'B' }])).toContain('A、B');
  expect(brokerNamesCopy(getBrokerCopy('en'), 'promo', [])).toBe(en.promo.bodyNoNames);
});
