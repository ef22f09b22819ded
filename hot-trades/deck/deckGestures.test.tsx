/*
 * Runs the pan handlers on real deck values, without rendering a card, and checks the poses and
 * changes that follow. Each test takes snapshots of the poses around a drag, a release or the end
 * of a flight.
 */
import { type CardPose, layerChange, selectCardPose, type StackPose, visualTChange } from './cardPose';
import { applyPanEndFromGesture, applyPanUpdateFromGesture, resetDeck } from './deckGestures';
import { createDeckValues } from './deckValues';

/**
 * The card is centred: 14 + 362 leaves 14 of the 390 on the right.
 */
const LAYOUT = { cardWidth: 362, cardLeft: 14, stackWidth: 390 };

// Lets a test stop in the middle of a flight or step past its end.
beforeEach(() => jest.useFakeTimers());

/**
 * The release speed is 0, so the distance travelled decides whether a swipe counts.
 */
function createDeck(total: number) {
  const deck = { values: createDeckValues(total), flyHistory: [] };
  const onCommit = jest.fn();
  resetDeck(deck, total);
  return {
    values: deck.values,
    onCommit,
    poses: () => Array.from({ length: total }, (_, index) => selectCardPose(index, deck.values)),
    drag: (travel: number) => applyPanUpdateFromGesture(deck, travel),
    release: (translationX: number) => applyPanEndFromGesture(deck, { translationX, velocityX: 0 }, LAYOUT, onCommit),
  };
}

/** What happens to the place, the opacity and the visual t of one card. */
function changesOf(index: number, before: CardPose[], after: CardPose[]) {
  // Gives place, opacity and visual t in that order. The card must be in the stack afterwards, or
  // the cast does not hold.
  const pose = after[index] as StackPose;
  return [...Object.values(layerChange(pose, before[index]!)), visualTChange(pose, before[index]!)];
}

// The second release comes 200 ms into the flight and is ignored. At 320 ms the flight is over, so
// the third one commits, and two commits remain in all.
test('a swipe during a flight moves nothing; after it, the next one counts', () => {
  const { values, onCommit, drag, release } = createDeck(5);
  release(-100);
  expect(values.dismissStartXSv.get()).toBeCloseTo(-101.12);
  jest.advanceTimersByTime(200);
  drag(-100);
  expect(values.dragX.get()).toBe(0);
  release(-100);
  jest.advanceTimersByTime(120);
  release(-100);
  expect(onCommit.mock.calls).toMatchObject([[{ next: 1 }], [{ next: 2 }]]);
});

// Card 1 goes from preview to front as the flight starts. Card 3 stays invisible until the end,
// then jumps to its place and fades in.
test('going forward, the new front card reveals its cover and the third fades in after the flight', () => {
  const { poses, drag, release } = createDeck(5);
  drag(-100);
  const dragged = poses();
  release(-100);
  const flying = poses();
  jest.advanceTimersByTime(320);
  expect(changesOf(1, dragged, flying)).toEqual(['set', 'set', 'animate']);
  expect(changesOf(1, flying, poses())).toEqual(['keep', 'keep', 'keep']);
  expect(flying[3]).toMatchObject({ opacity: 0 });
  expect(changesOf(3, flying, poses())).toEqual(['set', 'animate', 'keep']);
});

// Card 0 is the one that flew, so its values are set outright. Card 1 has offset 2 both during and
// after the flight.
test('going back, the second card settles into the third place after the flight', () => {
  const { poses, release } = createDeck(5);
  release(100);
  const flying = poses();
  jest.advanceTimersByTime(320);
  expect(changesOf(0, flying, poses())).toEqual(['set', 'set', 'set']);
  expect(changesOf(1, flying, poses())).toEqual(['animate', 'keep', 'set']);
});

// Here the front card is also its own preview target, and must still be drawn as part of the
// stack.
test.each([1, 2])('in a deck of %d, the card under the finger stays in front', (total) => {
  const { poses, drag } = createDeck(total);
  drag(-40);
  expect(poses()[0]).toMatchObject({ kind: 'stack', zIndex: 8 });
});
