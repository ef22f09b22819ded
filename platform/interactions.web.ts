import { atNextFrame } from './frames';
import type { InteractionsFacility } from './interactions';

// The browser's navigators report no transitions: the next frame is late enough.
export const beginTransition: InteractionsFacility['beginTransition'] = () => () => {};

export const runAfterTransitions: InteractionsFacility['runAfterTransitions'] = atNextFrame;
