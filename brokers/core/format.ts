import Decimal from 'decimal.js-light';

export const HIDDEN_AMOUNT = '****';
export const MISSING_VALUE = '—';

const CURRENCY_SIGNS = new Map([
  ['USD', '$'],
  ['HKD', 'HK$'],
]);

type Figure = string | number | null | undefined;

/** Exact, so that 12.35 rounds up: its binary value lies just below. */
function readDecimal(figure: Figure): Decimal | undefined {
  if (figure === null || figure === undefined || figure === '' || !Number.isFinite(Number(figure))) return undefined;
  try {
    return new Decimal(String(figure).trim().replace(/^\+/, '') || 0);
  } catch {
    return undefined;
  }
}

export function formatMoney(amount?: Figure, currency = 'USD', { signed = false } = {}): string {
  const value = readDecimal(amount);
  if (!value) return MISSING_VALUE;
  const plus = signed && value.gt(0) ? '+' : '';
  const sign = value.lt(0) ? '-' : plus;
  const digits = value
    .abs()
    .toFixed(2, Decimal.ROUND_HALF_UP)
    .replace(/\B(?=(\d{3})+\.)/g, ',');
  const prefix = CURRENCY_SIGNS.get(currency);
  return prefix ? `${sign}${prefix}${digits}` : `${sign}${digits} ${currency}`;
}

/** A ratio of 1 is 100 percent. */
export function formatRatioPercent(ratio?: Figure): string {
  const value = readDecimal(ratio);
  return value ? `${value.times(100).toFixed(1, Decimal.ROUND_HALF_UP)}%` : MISSING_VALUE;
}
