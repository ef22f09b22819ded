/*
 * Checks the fitted box, the highest zoom and the limits of movement with plain numbers.
 */
import { fitToWindow, limitOffset, maxZoomOf } from './zoomRules';

// For 500 × 2000 the ratio is 0.25: full width would need a height of 1600, so the height stays
// 800 and the width becomes 200.
test.each([
  [1000, 500, { width: 400, height: 200 }, 2.5],
  [500, 2000, { width: 200, height: 800 }, 2.5],
  [100, 100, { width: 400, height: 400 }, 1],
  [0, 0, { width: 400, height: 800 }, 1],
])('a picture of %i × %i is fitted to %j and zooms up to %d', (width, height, box, maxZoom) => {
  expect(fitToWindow({ width, height }, { width: 400, height: 800 })).toEqual(box);
  expect(maxZoomOf({ width, height }, box)).toBe(maxZoom);
});

test('a picture moves only as far as it reaches beyond the window', () => {
  expect([limitOffset(-500, 1000, 400), limitOffset(20, 1000, 400), limitOffset(20, 200, 400)]).toEqual([-300, 20, 0]);
});
