import { createElement } from 'react';
import type { ViewProps, ViewStyle } from 'react-native';

import type * as Phone from './accessibility';

/** The browser's views pass these on, though the phone's types do not know them. */
const attributes = (named: ViewProps & { 'aria-current'?: boolean; inert?: boolean }): ViewProps => named;

// A button cannot be "selected" here.
export const currentChoice: typeof Phone.currentChoice = (isCurrent) => attributes({ 'aria-current': isCurrent });

// Who steers by voice says what they see, so here the shown text is the name.
export const nameBesideText: typeof Phone.nameBesideText = () => ({});

export const outOfReach: typeof Phone.outOfReach = (isAway) => attributes({ inert: isAway });

export const clearOfEdges: typeof Phone.clearOfEdges = (top, bottom) =>
  ({ scrollPaddingTop: top, scrollPaddingBottom: bottom }) as ViewStyle;

export const followTab: typeof Phone.followTab = (isStop, reached, left) => ({
  tabIndex: isStop ? 0 : -1,
  onFocus: ({ target }) => {
    // A click leads here too, and what it hits must stay.
    if ((target as unknown as Element).matches(':focus-visible')) reached();
  },
  onBlur: left,
});

export const TextBreak: typeof Phone.TextBreak = () => createElement('br', { style: { display: 'none' } });
