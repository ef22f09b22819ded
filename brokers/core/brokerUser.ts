const listeners: (() => void)[] = [];
let usersSeen = 0;

/** For whatever belongs to one person and must start afresh for the next. */
export const onBrokerUserChange = (listener: () => void) => void listeners.push(listener);

/** Somebody else has signed in. A sign-out alone is no change. */
export function changeBrokerUser() {
  usersSeen += 1;
  listeners.forEach((listener) => listener());
}

/** Called before a wait; afterwards the result tells whether the work is still for the same person. */
export function watchBrokerUser() {
  const seen = usersSeen;
  return () => seen === usersSeen;
}
