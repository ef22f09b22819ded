import { clamp } from './clamp';

/** Replies tell the time in whole seconds. */
const SECOND_MS = 1000;
const MINUTE_MS = 60_000;

let offset = 0;
const listeners = new Set<() => void>();

/** Calls back when a reply shows that this device's clock was moved: what was reckoned before it is wrong. */
export function onClockMoved(listener: () => void) {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** The time as the service counts it, for whatever is compared with the service's own times. */
export const serverNow = () => Date.now() + offset;

/**
 * Learns from the `Date` header of a reply how far this device's clock is off. The reply was written between the two
 * times, and an offset that agrees with that stays as it is.
 */
export function learnServerTime(date: string | null | undefined, sentAt: number, receivedAt = Date.now()) {
  const writtenAt = Date.parse(date ?? '');
  if (Number.isNaN(writtenAt)) return;
  const before = offset;
  offset = clamp(offset, writtenAt - receivedAt, writtenAt + SECOND_MS - sentAt);
  if (Math.abs(offset - before) >= MINUTE_MS) listeners.forEach((listener) => listener());
}
