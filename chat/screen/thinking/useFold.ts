import { useLayoutEffect, useRef, useState } from 'react';
import type { LayoutChangeEvent, ViewStyle } from 'react-native';
import { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

/** Shorter than the time for which a conversation ignores the growth of a panel. */
const FOLD_MS = 240;

/**
 * Moves the height of a panel when a press opens or closes it; every other change of the panel shows at once.
 * The panel stays drawn while it `isClosing`.
 */
export function useFold() {
  const height = useSharedValue<number | 'auto'>('auto');
  const contentHeight = useRef(0);
  const [phase, setPhase] = useState<'resting' | 'opening' | 'closing'>('resting');

  // Not before the closed panel is gone, or it would show once more.
  useLayoutEffect(() => {
    if (phase === 'resting') height.set('auto');
  }, [phase, height]);

  const rest = () => setPhase('resting');
  const moveTo = (target: number) =>
    height.set(
      withTiming(target, { duration: FOLD_MS, easing: Easing.inOut(Easing.ease) }, (finished) => {
        if (finished) scheduleOnRN(rest);
      }),
    );

  return {
    isClosing: phase === 'closing',
    /** To be called with the press, before the panel changes. */
    toggle: (isOpen: boolean) => {
      setPhase(isOpen ? 'closing' : 'opening');
      if (phase === 'resting') height.set(isOpen ? contentHeight.current : 0);
      if (isOpen) moveTo(0);
      else if (phase === 'closing') moveTo(contentHeight.current);
    },
    onContentLayout: ({ nativeEvent }: LayoutChangeEvent) => {
      contentHeight.current = nativeEvent.layout.height;
      if (phase === 'opening') moveTo(contentHeight.current);
    },
    style: [useAnimatedStyle(() => ({ height: height.get() })), phase !== 'resting' && CLIPPED],
  };
}

const CLIPPED: ViewStyle = { overflow: 'hidden' };
