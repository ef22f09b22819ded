import { hotTradesCardLayout } from './cardLayout';
import { HOT_STACK_LAYER, stackCardLayerPose } from './stackLayers';
import { assertMotionTimingAligned } from './timing';

const { next, next2, hidden } = HOT_STACK_LAYER;

test.each([
  [390, 362, 378],
  [720, 692, 723],
  [-5, 1, 1],
])('a column of %d holds cards of %d by %d', (width, cardWidth, cardHeight) => {
  expect(hotTradesCardLayout(width)).toEqual({ cardWidth, cardLeft: 14, cardHeight });
});

test.each([
  ['moves up behind a forward swipe', 2, true, 0, { ...next, stackOffset: 1 }],
  ['stays unseen until the forward flight ends', 3, true, 0, { ...next2, opacity: 0, stackOffset: 2 }],
  ['keeps its place during a swipe back', 3, true, 2, { ...next, stackOffset: 2 }],
  ['is hidden far behind', 0, true, 2, { ...hidden, stackOffset: 4 }],
  ['takes its plain layer without a flight', 3, false, 0, { ...next2, stackOffset: 2 }],
])('with the second of five in front, a card %s', (_, card, flying, dismissed, pose) => {
  expect(stackCardLayerPose(card, 1, 5, flying, dismissed)).toEqual(pose);
});

test('the durations fit each other', () => expect(assertMotionTimingAligned).not.toThrow());
