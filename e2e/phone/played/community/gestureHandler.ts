import type { Play } from '../../device/libraries';

/** Gestures are set up, their worklets included, but no finger makes them. */
const play: Play = () => ({ modules: { RNGestureHandlerModule: { install: () => true } } });

export default play;
