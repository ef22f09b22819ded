import Decimal from 'decimal.js-light';

/** Every digit of a number, also where JavaScript would write "1e-7". */
export const writtenOut = (value: number) => new Decimal(value).toFixed();

const MOST_DECIMALS = 8;

/** How many decimals a price needs: below 1 as many as show three digits that count, where it has them. */
export function priceDecimals(price: number, usual: number): number {
  const size = Math.abs(price);
  if (size === 0 || size >= 1) return usual;
  return Math.max(usual, Math.min(MOST_DECIMALS, 2 - Math.floor(Math.log10(size))));
}

/** A price with two decimals, or more where it needs them. */
export const priceText = (price: number) => price.toFixed(priceDecimals(price, 2)).replace(/(\.\d\d\d*?)0+$/, '$1');
