/*
 * Checks what follows a release: how fast the card flies out, where it is on the way, which card
 * comes next and which cards must be mounted. The expected numbers belong to a stack 390 wide with
 * a card of 362 at 14, so that the exit lies at 396 on either side.
 */
import {
  computeDismissFlyKinematics,
  computeDismissTransform,
  computeFlyOutDismissTransform,
  dismissFlyProgressAt,
  hotDismissExitTranslateX,
} from './flight';
import { applyFlyHistoryAfterCommit, buildSwipePreviewTargets, mountedCardIndices, reducePanEnd } from './navigation';
import { HOT_STACK_LAYER } from './stackLayers';

// The columns are the offset at release, the card's speed, and the progress expected at each
// millisecond. A finger that moved the other way first carries the card away from the exit, and
// the clamp holds progress at 0 meanwhile.
test.each([
  ['from rest', -52.32, 0, { 0: 0, 100: 0.1445, 200: 0.5547, 270: 1 }],
  ['too fast to need the whole time', -101.12, -2440, { 100: 0.841, 119: 1 }],
  ['against the direction of the finger', -17.2, 430, { 60: 0, 269: 0.9915 }],
  ['beyond the exit', -500, 0, { 0: 1 }],
])('a flight %s', (_, start, speed, progressAt) => {
  const flight = computeDismissFlyKinematics(start, hotDismissExitTranslateX(start, 1, 362, 14, 390, 20), speed);
  for (const [ms, progress] of Object.entries(progressAt)) {
    expect(dismissFlyProgressAt(Number(ms), flight)).toBeCloseTo(progress, 3);
  }
});

test.each([1, -1])('half way out in the direction %d', (dir) => {
  const layout = { cardWidth: 362, cardLeft: 14, stackWidth: 390 };
  const release = { releaseX: -52.32 * dir, releaseRotateDeg: -1.36 * dir };
  expect(computeFlyOutDismissTransform({ t: 0.5, dir, layout, ...release })).toEqual({
    translateX: expect.closeTo(-224.16 * dir),
    rotateDeg: expect.closeTo(-6.68 * dir),
    translateY: -9,
    scale: 0.98,
    opacity: 0.5,
    zIndex: 10,
  });
});

// The card turns round at t = 0.38, so 0.69 is half of the way back: (0.69 - 0.38) / 0.62 = 0.5.
// With `exitAt` at 1 there is no way back to divide by.
test.each([
  ['half way out', { t: 0.19 }, [-248, 0, 1, 1, -7, 10]],
  ['at the exit', { t: 0.38 }, [-396, 0, 1, 1, -12, 1]],
  ['half way in', { t: 0.69 }, [-198, -33, 0.96, 0.5, -6, 1]],
  ['let go beyond the exit', { t: 0, dir: -1, releaseX: 500 }, [500, 0, 1, 1, -2, 1]],
  ['without time to return', { t: 1, exitAt: 1, flyMaxRotateDeg: 5 }, [-396, 0, 1, 1, -5, 1]],
  ['in a layer of its own', { t: 2, hidden: HOT_STACK_LAYER.next2 }, [0, -44, 0.944, 0.42, 0, 4]],
])('a flight that returns, %s', (_, input, values) => {
  const layout = { cardWidth: 362, cardLeft: 14, stackWidth: 390 };
  const transform = computeDismissTransform({ releaseX: -100, releaseRotateDeg: -2, dir: 1, layout, ...input });
  // Compares by position, so the order of the fields in the returned object matters: translateX,
  // translateY, scale, opacity, rotateDeg, zIndex.
  expect(Object.values(transform)).toEqual(values.map((value) => expect.closeTo(value)));
});

test('going back retraces the way, then goes on around the circle', () => {
  const flyHistory: number[] = [];
  let activeIndex = 4;
  const steps = [-20, -20, 20, 20, 20].map((translationX) => {
    const swipe = reducePanEnd({ translationX, velocityX: 500, activeIndex, total: 5, flyHistory });
    if (swipe.kind !== 'commit') return swipe.kind;
    applyFlyHistoryAfterCommit(flyHistory, swipe.outgoing, swipe.dir, swipe.usedFlyHistory);
    activeIndex = swipe.next;
    // The history is changed in place, so each step needs its own copy; otherwise all would show
    // the final state.
    return [activeIndex, [...flyHistory]];
  });
  expect(steps).toEqual([
    [0, [4]],
    [1, [4, 0]],
    [0, [4]],
    [4, []],
    [3, []],
  ]);
});

test('the cards that a swipe can show are mounted', () => {
  const targets = (total: number) => Object.values(buildSwipePreviewTargets(0, total, []));
  expect([5, 1, 0].map(targets)).toEqual([
    [1, 2, 4, 3],
    [0, 0, 0, 0],
    [-1, -1, -1, -1],
  ]);
  // Five cards from the active one, then 7 and 6 for a swipe back. Card 5 is out of reach of the
  // next swipe.
  expect(mountedCardIndices(0, 8, [], [])).toEqual(new Set([0, 1, 2, 3, 4, 6, 7]));
});
