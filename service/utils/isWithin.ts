/**
 * Whether less than `ms` milliseconds have passed since a time that this device noted itself. A time to come tells
 * that the clock was set back since: it counts as long past, so that no wait outlasts its own length.
 */
export function isWithin(since: number, ms: number, now = Date.now()): boolean {
  const passed = now - since;
  return passed >= 0 && passed < ms;
}

/** What is left of a wait; 0 when it is over. */
export const remainingMs = (since: number, ms: number, now = Date.now()) =>
  isWithin(since, ms, now) ? ms - (now - since) : 0;
