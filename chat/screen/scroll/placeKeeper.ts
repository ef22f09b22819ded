import type { ConversationRows } from '../messages/rowLayout';

/** The list draws its rows in batches; after this long without one, all near the view are there. */
const REST_MS = 300;
/** For a list that draws nothing, as on a covered screen. */
const LONGEST_MS = 4000;

interface Place {
  /** Of the row that has to be laid out; -1 is the last one. */
  index: number;
  /** Scrolls there at once. */
  show: () => void;
  /** The row is laid out and in view, or nobody waits for that any more. */
  onArrive?: () => void;
  /** Nothing has moved for a while, and the place is left to itself. */
  onRest?: () => void;
}

/**
 * Rows get their true height only near the view. This goes to a place again and again until they have it. Nobody waits
 * for a list that has no height.
 */
export function createPlaceKeeper(hasHeight: () => boolean) {
  let kept: Place | undefined;
  let hasArrived = true;
  let isMoved = false;
  let restsFrom = 0;
  let frame = 0;

  function arrive() {
    if (hasArrived) return;
    hasArrived = true;
    kept?.onArrive?.();
  }

  function release() {
    cancelAnimationFrame(frame);
    arrive();
    kept = undefined;
  }

  function keep(place: Place, rows: ConversationRows) {
    release();
    kept = place;
    hasArrived = isMoved = false;
    const startedAt = (restsFrom = performance.now());
    let seenMove = rows.movedAt();

    const step = () => {
      const isLaidOut = rows.isLaidOut(place.index);
      const mustShow = isMoved || seenMove !== rows.movedAt() || !isLaidOut;
      isMoved = false;
      seenMove = rows.movedAt();
      if (mustShow) place.show();
      if (isLaidOut || !hasHeight()) arrive();
      const now = performance.now();
      const isAtRest = !mustShow && now >= Math.max(restsFrom, seenMove) + REST_MS;
      if (!isAtRest && now < startedAt + LONGEST_MS) {
        frame = requestAnimationFrame(step);
        return;
      }
      release();
      place.onRest?.();
    };
    frame = requestAnimationFrame(step);
  }

  return {
    keep,
    release,
    keptIndex: () => kept?.index,
    hasArrived: () => hasArrived,
    /** An answer that is being written grows all the time, and must not keep the place for good. */
    noteResize: (isAnswerGrowing: boolean) => {
      isMoved = true;
      if (!isAnswerGrowing) restsFrom = performance.now();
    },
  };
}
