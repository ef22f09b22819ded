import type { ViewProps } from 'react-native';

import type * as Phone from './accessibility';

/** The browser's views pass these on, though the phone's types do not know them. */
const attributes = (named: ViewProps & { 'aria-current'?: boolean; inert?: boolean }): ViewProps => named;

// A button cannot be "selected" here, and has no value.
export const currentChoice: typeof Phone.currentChoice = (isCurrent) => attributes({ 'aria-current': isCurrent });

export const nameBesideText: typeof Phone.nameBesideText = (name, shownText) => ({
  'aria-label': `${shownText}, ${name}`,
});

export const outOfReach: typeof Phone.outOfReach = (isAway) => attributes({ inert: isAway });
