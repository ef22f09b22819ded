import type * as phone from './accessibilityFocus';

export const moveAccessibilityFocus: typeof phone.moveAccessibilityFocus = (view) =>
  (view as unknown as HTMLElement).focus({ preventScroll: true });

/** The Tab key would still reach what is only hidden from screen readers. */
export const outOfFocusOrder: typeof phone.outOfFocusOrder = (hidden) => ({ 'aria-hidden': hidden, inert: hidden });
