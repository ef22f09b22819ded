/*
 * Turns one looping phase into the styles of the account row and its two ghost copies. The clock
 * is made once and passed to both style hooks, and each style samples the same glitch table, so
 * that row and ghosts break up together.
 */
import { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';

import { useLoopClock } from '../kit/useLoopClock';
import { sampleGlitch } from './paperFrames';

export const GHOST_COLOR_1 = '#80B5FF';
export const GHOST_COLOR_2 = '#9BE0FF';

/**
 * One full pass through the keyframes, which are fractions of it: a step of 0.011 lasts about 87
 * ms.
 */
const EFFECT_PERIOD_MS = 7900;

/** One clock for the account row and the tear bands, so that they break up in the same instants. */
export function useQuintaraFxClock(active: boolean) {
  return useLoopClock(EFFECT_PERIOD_MS, active);
}

export function useQuintaraGlitchStyle(clock: SharedValue<number>) {
  return useAnimatedStyle(() => {
    const { tx, skew, opacity } = sampleGlitch(clock.get());
    // The skew is a plain number in the table, and the transform needs it as a string with its
    // unit, such as "-0.6deg".
    return { opacity, transform: [{ translateX: tx }, { skewX: `${skew}deg` }] };
  });
}

/**
 * The ghosts have offsets and opacities of their own and do not take over the row's `tx` or skew.
 * Between bursts both opacities are 0.
 */
export function useQuintaraGhostStyles(clock: SharedValue<number>) {
  const g1 = useAnimatedStyle(() => {
    const { g1o, g1dx } = sampleGlitch(clock.get());
    return { opacity: g1o, transform: [{ translateX: g1dx }] };
  });
  const g2 = useAnimatedStyle(() => {
    const { g2o, g2dx } = sampleGlitch(clock.get());
    return { opacity: g2o, transform: [{ translateX: g2dx }] };
  });
  return { g1, g2 };
}
