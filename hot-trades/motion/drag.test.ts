/*
 * Worked numbers for a drag from finger to picture: the offset and tilt of the card, the decision
 * at release, the lift of the cards below and their dimming.
 */
import {
  computePanDragSample,
  hotDragReleaseVelocityX,
  hotDragRotateDeg,
  hotDragTranslateX,
  rubberBandDrag,
  shouldCommitSwipe,
} from './drag';
import { previewLayerForRole, previewRoleForTargets, previewVisualTForRole } from './preview';
import { contentDimOverlayAlpha, stackVisualTWhileDismissing } from './visualT';

const near = (values: number[]) => values.map((value) => expect.closeTo(value, 4));

test('the card lags, then runs ahead, and tilts up to a limit', () => {
  // Up to 58 the factor is 0.86, beyond it 1.22: 100 gives 49.88 + 42 * 1.22 = 101.12.
  expect([10, 58, -60, 100, -300].map(hotDragTranslateX)).toEqual(near([8.6, 49.88, -52.32, 101.12, -345.12]));
  expect(rubberBandDrag(150)).toBeCloseTo(109.28);
  expect([30, 58, -100, 300].map(hotDragRotateDeg)).toEqual(near([0.78, 1.508, -3.104, 8.5]));
  // The speed takes the factor that holds at the point of release: 500 * 0.86 = 430, then 500 *
  // 1.22 = 610.
  expect([58, -80].map((travel) => hotDragReleaseVelocityX(travel, 500))).toEqual(near([430, 610]));
});

// Every limit is strict: exactly 58 points, 340 in speed or 16 points for a flick do not commit.
test.each([
  [58, 0, false],
  [58.01, 0, true],
  [17, 341, true],
  [17, 340, false],
  [16, 1000, false],
])('a release after %d points at a speed of %d commits: %s', (travel, speed, commits) => {
  expect(shouldCommitSwipe(travel, speed)).toBe(commits);
});

test('the preview lifts the two cards of its direction by one layer', () => {
  // The range is 58 points, so 29 is half. A travel of 1.1 has a direction but no progress yet.
  expect([0, 1.1, -29, 90].map(computePanDragSample)).toMatchObject([
    { previewDir: 0, previewProgress: 0 },
    { previewDir: -1, previewProgress: 0 },
    { previewDir: 1, previewProgress: 0.5 },
    { previewDir: -1, previewProgress: 1 },
  ]);
  const roles = (dir: number) => [0, 1, 2, 3, 4].map((card) => previewRoleForTargets(card, dir, 3, 4, 1, 0));
  expect([roles(1), roles(-1)]).toEqual([
    [0, 0, 0, 1, 2],
    [2, 1, 0, 0, 0],
  ]);
  // The z-index stays at 4 until the move is complete, while the other values are half way.
  expect(Object.values(previewLayerForRole(2, 0.5))).toEqual(near([-33, 0.958, 0.59, 4]));
  expect(Object.values(previewLayerForRole(1, 1.7))).toEqual(near([0, 1, 1, 8]));
  expect([1, 2].map((role) => previewVisualTForRole(role, 0.5))).toEqual(near([0.86, 0.65]));
});

test('a card dims as it goes to the back', () => {
  expect([1, 2, 3, 5].map((total) => stackVisualTWhileDismissing(1, total))).toEqual(near([0.5, 0.72, 0.58, 0.5]));
  expect([0.999, 0.997, 0, -3].map(contentDimOverlayAlpha)).toEqual([0, 0.001, 0.35, 1]);
});
