export interface InteractionsFacility {
  /** Reports that a screen, dialog or drawer begins to move; call the result when it has arrived. */
  beginTransition(): () => void;
  /** Runs the callback when nothing moves any more and a frame has passed. Call the result to give up. */
  runAfterTransitions(callback: () => void): () => void;
}

/** A transition whose end is never reported must not hold the callbacks back for good. */
const LONGEST_TRANSITION_MS = 1000;

let running = 0;
const waiting = new Set<() => void>();

function runWaiting() {
  if (running > 0) return;
  const callbacks = [...waiting];
  waiting.clear();
  callbacks.forEach((callback) => callback());
}

export const beginTransition: InteractionsFacility['beginTransition'] = () => {
  running += 1;
  let ended = false;
  const end = () => {
    if (ended) return;
    ended = true;
    clearTimeout(timer);
    running -= 1;
    if (running === 0) requestAnimationFrame(runWaiting);
  };
  const timer = setTimeout(end, LONGEST_TRANSITION_MS);
  return end;
};

export const runAfterTransitions: InteractionsFacility['runAfterTransitions'] = (callback) => {
  waiting.add(callback);
  if (running === 0) requestAnimationFrame(runWaiting);
  return () => waiting.delete(callback);
};
