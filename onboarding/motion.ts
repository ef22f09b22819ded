import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { AccessibilityInfo } from 'react-native';
import {
  cancelAnimation,
  Easing,
  ReduceMotion,
  useSharedValue,
  withDelay,
  withTiming,
  type WithTimingConfig,
} from 'react-native-reanimated';

import { useLatest } from '@/service/utils/useLatest';

export type Curve = WithTimingConfig['easing'];

export const EASE_IN_OUT = Easing.inOut(Easing.ease);
/** Starts fast and comes to rest slowly. */
export const SETTLE = Easing.bezier(0.22, 1, 0.36, 1);

/** The library reads the system's setting only at the app's start; here `reducedMotion` decides, which follows it. */
export const ALWAYS = ReduceMotion.Never;

export const glide = (target: number, duration: number, easing: Curve = EASE_IN_OUT) =>
  withTiming(target, { duration, easing, reduceMotion: ALWAYS });

export const after = (delay: number, animation: number) => withDelay(delay, animation, ALWAYS);

/** The system's setting, followed while the screen lives. */
export function useReducedMotionSetting() {
  const [reduced, setReduced] = useState(false);
  useEffect(() => {
    let mounted = true;
    AccessibilityInfo.isReduceMotionEnabled().then(
      (enabled) => mounted && setReduced(enabled),
      () => undefined,
    );
    const subscription = AccessibilityInfo.addEventListener('reduceMotionChanged', setReduced);
    return () => {
      mounted = false;
      subscription.remove();
    };
  }, []);
  return reduced;
}

/** A value that starts at its target and glides to each new one; with a duration of 0 it jumps. */
export function useGlide(target: number, duration: number, easing?: Curve, start = target) {
  const value = useSharedValue(start);
  useLayoutEffect(() => {
    value.set(duration > 0 ? glide(target, duration, easing) : target);
    return () => cancelAnimation(value);
  }, [value, target, duration, easing]);
  return value;
}

/** A value that plays from 0 when it is first shown and when `reducedMotion` changes; with reduced motion it holds `still`. */
export function usePlay(animation: () => number, reducedMotion: boolean, still = 1) {
  const value = useSharedValue(reducedMotion ? still : 0);
  const latestAnimation = useLatest(animation);
  useLayoutEffect(() => {
    value.set(reducedMotion ? still : 0);
    if (!reducedMotion) value.set(latestAnimation.current());
    return () => cancelAnimation(value);
  }, [value, latestAnimation, reducedMotion, still]);
  return value;
}

/** A value that rests at 1 when it is first shown, and plays from 0 at each change of `cue` unless it is to hold `still`. */
export function useReplay(animation: () => number, cue: string, still: boolean) {
  const value = useSharedValue(1);
  const latestAnimation = useLatest(animation);
  const played = useRef({ cue, still });
  useLayoutEffect(() => {
    if (played.current.cue === cue && played.current.still === still) return;
    played.current = { cue, still };
    value.set(still ? 1 : 0);
    if (!still) value.set(latestAnimation.current());
    return () => cancelAnimation(value);
  }, [value, latestAnimation, cue, still]);
  return value;
}
