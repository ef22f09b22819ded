import { AccessibilityInfo, type View } from 'react-native';

/** Leads a screen reader to the view. */
export function moveAccessibilityFocus(view: View): void {
  AccessibilityInfo.sendAccessibilityEvent(view, 'focus');
}

/** Properties that take a view and all inside it out of the focus order, though it stays mounted. */
export const outOfFocusOrder = (hidden: boolean): { 'aria-hidden': boolean } => ({ 'aria-hidden': hidden });
