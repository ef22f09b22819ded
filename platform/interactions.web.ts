import { InteractionManager } from 'react-native';

import { atNextFrame } from './frames';
import type { InteractionsFacility } from './interactions';

// Without a deadline, lists draw further rows only when the browser is idle: on a slow machine home's motion never lets it be.
InteractionManager.setDeadline(50);

// The browser's navigators report no transitions: the next frame is late enough.
export const beginTransition: InteractionsFacility['beginTransition'] = () => () => {};

export const runAfterTransitions: InteractionsFacility['runAfterTransitions'] = atNextFrame;
