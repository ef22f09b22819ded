/** Runs the task at the next frame. Call the result to give it up. */
export function atNextFrame(task: () => void): () => void {
  if (typeof requestAnimationFrame === 'function') {
    const frame = requestAnimationFrame(() => task());
    return () => cancelAnimationFrame(frame);
  }
  // Plain Node draws no frames.
  const timer = setTimeout(task, 16);
  return () => clearTimeout(timer);
}
