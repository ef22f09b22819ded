import Decimal from 'decimal.js-light';

/** Every digit of a number, also where JavaScript would write "1e-7". */
export const writtenOut = (value: number) => new Decimal(value).toFixed();

const MOST_DECIMALS = 8;

/** How many decimals a price needs: below 1 as many as show three digits that count. */
export function priceDecimals(price: number, usual: number): number {
  const size = Math.abs(price);
  if (size === 0 || size >= 1) return usual;
  return Math.max(usual, Math.min(MOST_DECIMALS, 2 - Math.floor(Math.log10(size))));
}
