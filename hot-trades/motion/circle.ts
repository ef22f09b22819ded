// The deck is a circle: the first card follows the last. In a deck without cards every step leads to 0.

export function circularOffset(index: number, delta: number, total: number): number {
  'worklet';
  return total <= 0 ? 0 : (((index + delta) % total) + total) % total;
}

export const circularNext = (index: number, total: number) => circularOffset(index, 1, total);

export const circularPrevious = (index: number, total: number) => circularOffset(index, -1, total);
