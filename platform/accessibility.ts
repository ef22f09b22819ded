import type { ReactNode } from 'react';
import type { ViewProps, ViewStyle } from 'react-native';

/** Marks the chosen one among buttons. */
export const currentChoice = (isCurrent: boolean): ViewProps => ({ accessibilityState: { selected: isCurrent } });

/** For a button that shows another text than its name: a phone's screen reader says both. */
export const nameBesideText = (name: string, shownText: string): ViewProps => ({
  accessibilityLabel: name,
  accessibilityValue: { text: shownText },
});

/** For a view that waits outside the window. A phone's screen reader passes over it by itself. */
export const outOfReach = (_isAway: boolean): ViewProps => ({});

/** For a scroll view that runs on beneath a header and a composer: Tab leads to nothing that they cover. */
export const clearOfEdges = (_top: number, _bottom: number): ViewStyle => ({});

/** For what moves by itself: it can halt and come into view when Tab reaches it, and go on afterwards. */
export const followTab = (_isStop: boolean, _reached: () => void, _left: () => void): ViewProps => ({});

/** Stands unseen between two texts of one control, which a browser's tools would else read as one word. */
export const TextBreak = (): ReactNode => null;
