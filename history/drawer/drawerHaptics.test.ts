/*
 * Runs a series of drawer positions through the cue logic, carrying its state along.
 */
import { nextDrawerCues } from './drawerHaptics';

test('each cue is given once on the way, and again after the drawer was closed', () => {
  let armed = { dragStart: true, opened: true };
  let previous: number | null = null;
  const given = [0, 0.07, 0.09, 0.06, 0.2, 0.99, 0.5, 1, 0.04, 1].map((progress) => {
    const next = nextDrawerCues(progress, previous, armed);
    ({ armed } = next);
    previous = progress;
    return (next.due.dragStart ? 'drag ' : '') + (next.due.opened ? 'open' : '');
  });
  // Falling to 0.06 does not arm the cues again, so 0.2 stays silent; 0.04 does, so the last jump
  // gives both.
  expect(given).toEqual(['', '', 'drag ', '', '', 'open', '', '', '', 'drag open']);
});
