/*
 * Creates the shared values through which the gestures and the cards of one deck communicate, and
 * offers two ways to read the flight. They fall into the deck's position, the drag preview and the
 * flight, with two stack timings besides. makeMutable is not a hook, so the set can be built
 * inside a useState initialiser.
 */
import { makeMutable } from 'react-native-reanimated';

import { type DismissFlyKinematics, NO_DISMISSING_INDEX } from '../motion/flight';
import { HOT_DISMISS, HOT_STACK_TIMING } from '../motion/timing';

/** What the gestures write and every card reads at each frame. A change of these draws nothing again. */
export const createDeckValues = (total: number) => ({
  activeIndexSv: makeMutable(0),
  stackTotalSv: makeMutable(total),
  /** The offset of the card under the finger. */
  dragX: makeMutable(0),

  dragPreviewDirSv: makeMutable(0),
  dragPreviewProgressSv: makeMutable(0),
  forwardIncomingSv: makeMutable(-1),
  forwardBehindSv: makeMutable(-1),
  backIncomingSv: makeMutable(-1),
  backBehindSv: makeMutable(-1),

  dismissingIndexSv: makeMutable<number>(NO_DISMISSING_INDEX),
  dismissElapsedMsSv: makeMutable<number>(HOT_DISMISS.durationMs),
  dismissStartXSv: makeMutable(0),
  dismissDirSv: makeMutable(1),
  dismissFlyDistanceSv: makeMutable(0),
  dismissFlyV0Sv: makeMutable(0),
  dismissFlyAccelSv: makeMutable(0),
  dismissFlyDurationMsSv: makeMutable<number>(HOT_DISMISS.durationMs),
  dismissExitMarginPxSv: makeMutable<number>(HOT_DISMISS.exitMarginPx),

  stackTransformMsSv: makeMutable<number>(HOT_STACK_TIMING.transformMs),
  stackOpacityMsSv: makeMutable<number>(HOT_STACK_TIMING.opacityMs),
});

/**
 * StackCard extends its props with this type, so a value added above must also reach the cards.
 */
export type DeckValues = ReturnType<typeof createDeckValues>;

/**
 * There is no separate flag: the index of the leaving card says whether a flight is on.
 */
export function isFlyingOut(values: DeckValues): boolean {
  'worklet';
  return values.dismissingIndexSv.get() !== NO_DISMISSING_INDEX;
}

/**
 * Gathers the four numbers that flyOut stores at release, in the form dismissFlyProgressAt takes.
 */
export function readDismissFlyKinematics(values: DeckValues): DismissFlyKinematics {
  'worklet';
  return {
    distance: values.dismissFlyDistanceSv.get(),
    v0: values.dismissFlyV0Sv.get(),
    accel: values.dismissFlyAccelSv.get(),
    durationMs: values.dismissFlyDurationMsSv.get(),
  };
}
