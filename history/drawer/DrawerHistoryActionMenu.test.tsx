/*
 * Checks the three ways the menu finds its top edge: below the row, above it, or clamped.
 */
import { computeDrawerHistoryFloatTop } from './DrawerHistoryActionMenu';

test.each([
  ['below the row', 30, 700, 72],
  ['above a low row', 600, 700, 480],
  ['at the least top of a short panel', 100, 250, 70],
])('the menu opens %s', (_case, y, panelHeight, top) => {
  expect(computeDrawerHistoryFloatTop({ y, height: 40 }, panelHeight)).toBe(top);
});
