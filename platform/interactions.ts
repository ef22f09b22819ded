import { atNextFrame } from './frames';

export interface InteractionsFacility {
  /** Reports that a screen, dialog or drawer begins to move; call the result when it has arrived. */
  beginTransition(): () => void;
  /** Runs the callback when nothing moves any more and a frame has passed. Call the result to give up. */
  runAfterTransitions(callback: () => void): () => void;
}

/** A transition whose end is never reported must not hold the callbacks back for good. */
const LONGEST_TRANSITION_MS = 1000;

let running = 0;
/** One entry for each wait: the same callback may wait twice, and each wait is given up on its own. */
const waiting = new Set<{ callback: () => void }>();

function runWaiting() {
  if (running > 0) return;
  for (const wait of [...waiting]) {
    // A callback may have given up a later one.
    if (waiting.delete(wait)) wait.callback();
  }
}

export const beginTransition: InteractionsFacility['beginTransition'] = () => {
  running += 1;
  let ended = false;
  const end = () => {
    if (ended) return;
    ended = true;
    clearTimeout(timer);
    running -= 1;
    if (running === 0) atNextFrame(runWaiting);
  };
  const timer = setTimeout(end, LONGEST_TRANSITION_MS);
  return end;
};

export const runAfterTransitions: InteractionsFacility['runAfterTransitions'] = (callback) => {
  const wait = { callback };
  waiting.add(wait);
  if (running === 0) atNextFrame(runWaiting);
  return () => {
    waiting.delete(wait);
  };
};
