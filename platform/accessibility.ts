import type { ReactNode } from 'react';
import type { ViewProps } from 'react-native';

/** Marks the chosen one among buttons. */
export const currentChoice = (isCurrent: boolean): ViewProps => ({ accessibilityState: { selected: isCurrent } });

/** For a button that shows another text than its name: a phone's screen reader says both. */
export const nameBesideText = (name: string, shownText: string): ViewProps => ({
  accessibilityLabel: name,
  accessibilityValue: { text: shownText },
});

/** For a view that waits outside the window. A phone's screen reader passes over it by itself. */
export const outOfReach = (_isAway: boolean): ViewProps => ({});

/** Stands unseen between two texts of one control, which a browser's tools would else read as one word. */
export const TextBreak = (): ReactNode => null;
