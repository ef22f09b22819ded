import type { ReactNode } from 'react';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';

import { useLoopClock } from './useLoopClock';

interface PulseProps {
  /** The opacity at which a cycle begins and ends, and that at its middle. */
  from: number;
  to: number;
  periodMs: number;
  children: ReactNode;
}

/** Lets a placeholder breathe. */
export function Pulse({ from, to, periodMs, children }: PulseProps) {
  const clock = useLoopClock(periodMs);
  const breathing = useAnimatedStyle(() => ({
    opacity: from + ((to - from) * (1 - Math.cos(2 * Math.PI * clock.get()))) / 2,
  }));
  return <Animated.View style={breathing}>{children}</Animated.View>;
}
