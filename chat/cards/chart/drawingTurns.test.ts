/*
 * Checks the order in which waiting charts get their turn to be drawn, using fake timers and
 * places at fixed heights.
 */
import { awaitTurn } from './drawingTurns';

/** A place that is so far down on the screen. */
const placeAt = (top: number) =>
  ({ current: { measureInWindow: (tell: (...box: number[]) => void) => tell(0, top, 300, 200) } }) as never;

test('one chart is drawn in each frame, those in view first, and none that has gone', () => {
  jest.useFakeTimers();
  const drawn: string[] = [];
  const frames: string[][] = [];
  awaitTurn(placeAt(-5000), () => drawn.push('far above'));
  awaitTurn(placeAt(-900), () => drawn.push('above'));
  awaitTurn(placeAt(100), () => drawn.push('in view'));
  // The returned function is called at once, which gives the turn up.
  awaitTurn(placeAt(200), () => drawn.push('gone'))();
  for (let frame = 0; frame < 4; frame += 1) {
    // Just over one frame at 60 frames a second; the fourth pass shows that nothing is drawn
    // twice.
    jest.advanceTimersByTime(17);
    frames.push([...drawn]);
  }
  expect(frames).toEqual([
    ['in view'],
    ['in view', 'above'],
    ['in view', 'above', 'far above'],
    ['in view', 'above', 'far above'],
  ]);
  jest.useRealTimers();
});
