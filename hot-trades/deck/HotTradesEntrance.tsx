/*
 * Wraps its children in a view that starts transparent and 10 lower, and reaches full opacity and
 * its own place in 260 ms.
 */
import { type ReactNode, useLayoutEffect } from 'react';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';

const ENTRANCE = { duration: 260, easing: Easing.out(Easing.cubic) };
const RISE = 10;

/** Fades the deck in, and again for each list of another identity. */
export function HotTradesEntrance({ identity, children }: { identity: string; children?: ReactNode }) {
  const progress = useSharedValue(0);
  // Going back to 0 first matters for a second list: progress then stands at 1, and timing from 1
  // to 1 would show nothing.
  useLayoutEffect(() => {
    progress.set(0);
    progress.set(withTiming(1, ENTRANCE));
  }, [identity, progress]);
  const rise = useAnimatedStyle(() => ({
    opacity: progress.get(),
    transform: [{ translateY: (1 - progress.get()) * RISE }],
  }));
  return (
    <Animated.View testID="hot-trades-entrance" style={rise}>
      {children}
    </Animated.View>
  );
}
