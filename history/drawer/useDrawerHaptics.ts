/*
 * Gives a haptic cue when the drawer starts to move and when it is open. The reaction runs on the
 * UI thread and sends each cue to the JavaScript thread.
 */
import { useDrawerProgress } from 'expo-router/drawer';
import { useAnimatedReaction, useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { hapticDrawerDragStart, hapticDrawerOpened } from '@/shell/ui-kit/haptics';

import { nextDrawerCues } from './drawerHaptics';

/** Follows the drawer under the finger without a redraw. */
export function useDrawerHaptics() {
  const progress = useDrawerProgress();
  const armed = useSharedValue({ dragStart: true, opened: true });
  useAnimatedReaction(
    () => progress.value,
    (now, previous) => {
      const next = nextDrawerCues(now, previous, armed.get());
      // Stored on each step; otherwise a cue already given could fire again.
      armed.set(next.armed);
      if (next.due.dragStart) scheduleOnRN(hapticDrawerDragStart);
      if (next.due.opened) scheduleOnRN(hapticDrawerOpened);
    },
  );
}
