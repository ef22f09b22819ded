import Decimal from 'decimal.js-light';

import { priceDecimals, writtenOut } from '../writtenNumbers';

const NO_VALUE = '--';

/** Exact, where 0.07 * 100 is 7.000000000000001. Nothing for whatever is no number. */
function inPercent(fraction: unknown) {
  const number = typeof fraction === 'string' && fraction.trim() ? Number(fraction) : fraction;
  return typeof number === 'number' && Number.isFinite(number) ? new Decimal(number).times(100) : undefined;
}

export function returnText(fraction: unknown): string {
  // Rounded first: "-0.00%" would tell of a loss.
  const percent = inPercent(fraction)?.toDecimalPlaces(2).toNumber();
  return percent === undefined ? NO_VALUE : `${percent > 0 ? '+' : ''}${(percent || 0).toFixed(2)}%`;
}

export function weightText(fraction: unknown): string {
  const percent = inPercent(fraction);
  if (!percent || percent.isZero()) return NO_VALUE;
  return `${writtenOut(percent.toDecimalPlaces(priceDecimals(percent.toNumber(), 2)).toNumber())}%`;
}
