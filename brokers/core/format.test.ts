import { getBrokerCopy } from './copy/brokerCopy';
import { formatMoney, formatRatioPercent } from './format';
import { syncedLabel } from './labels';

test.each([
  ['-1234.5', 'USD', true, '-$1,234.50'],
  ['+12', 'HKD', true, '+HK$12.00'],
  [' ', 'USD', true, '$0.00'],
  ['-0', 'USD', true, '$0.00'],
  [1234567.891, 'EUR', false, '1,234,567.89 EUR'],
  ['-0.004', 'USD', false, '-$0.00'],
  [1.005, 'USD', false, '$1.01'],
  ['1,234', 'USD', false, '—'],
  ['', 'USD', false, '—'],
])('%j %s reads right', (amount, currency, signed, text) => {
  expect(formatMoney(amount, currency, { signed })).toBe(text);
});

test('percentages round their decimal value', () => {
  expect([0.1235, '-0.05', 15, null, 'n/a'].map(formatRatioPercent)).toEqual(['12.4%', '-5.0%', '1500.0%', '—', '—']);
});

test.each([
  ['2026-01-04T00:00:01Z', 'just now'],
  ['2026-01-01T00:01:00Z', '4320 min ago'],
  ['2027-01-01T00:00:00Z', 'just now'],
  ['', 'just now'],
])('a sync at %j was %s', (time, text) => {
  expect(syncedLabel(getBrokerCopy('en'), time, Date.parse('2026-01-04T00:01:00Z'))).toBe(`Active · synced ${text}`);
});
