interface DrawerCues {
  dragStart: boolean;
  opened: boolean;
}

const DRAG_STARTED = 0.08;
const OPENED = 0.99;
const CLOSED = 0.05;

/** Which cues are due when the drawer has moved from `previous` to `progress`, and which the next step may give. */
export function nextDrawerCues(progress: number, previous: number | null, armed: DrawerCues) {
  'worklet';
  const before = previous ?? 0;
  const dragStart = armed.dragStart && progress > DRAG_STARTED && before <= DRAG_STARTED;
  const opened = armed.opened && progress >= OPENED && before < OPENED;
  const rearm = progress < CLOSED;
  return {
    due: { dragStart, opened },
    armed: { dragStart: rearm || (armed.dragStart && !dragStart), opened: rearm || (armed.opened && !opened) },
  };
}
