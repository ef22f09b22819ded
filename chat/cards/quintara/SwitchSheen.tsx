/*
 * Plays a single pass of light across the card each time `trigger` takes a new value. An effect
 * compares the value with the last one seen and starts two timed animations, one for position and
 * one for opacity, which an animated style reads.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { useEffect, useRef } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withSequence, withTiming } from 'react-native-reanimated';

import { absoluteFillObject } from '@/service/utils/absoluteFillObject';

/** A band of light that crosses the card whenever `trigger` changes; never at first display. */
export function SwitchSheen({ trigger, width }: { trigger: boolean | number; width: number }) {
  const progress = useSharedValue(0);
  const opacity = useSharedValue(0);
  // Starts out equal to `trigger`, so the first run of the effect finds no change and nothing
  // plays.
  const seenTrigger = useRef(trigger);

  useEffect(() => {
    if (seenTrigger.current === trigger) return;
    seenTrigger.current = trigger;
    // Back to the left edge first, so that a change in the middle of a pass starts over instead of
    // going on from there.
    progress.set(0);
    progress.set(withTiming(1, { duration: 750, easing: Easing.out(Easing.quad) }));
    // 225 + 525 = 750 ms, the length of the crossing, so the light is gone just as it reaches the
    // far side. Both durations must change with it.
    opacity.set(withSequence(withTiming(1, { duration: 225 }), withTiming(0, { duration: 525 })));
  }, [trigger, progress, opacity]);

  // With a width of 300, a progress of 0, 0.5 and 1 gives an offset of -300, 0 and 300: from fully
  // left of the card to fully right of it.
  const motion = useAnimatedStyle(() => ({
    opacity: opacity.get(),
    transform: [{ translateX: (2 * progress.get() - 1) * Math.max(width, 1) }],
  }));

  // Not measured yet. This comes after the hooks, which have to run at each render.
  if (width === 0) return null;
  return (
    <Animated.View testID="switch-sheen" style={[styles.band, motion]}>
      <LinearGradient
        colors={['rgba(255,255,255,0)', 'rgba(255,255,255,0.65)', 'rgba(255,255,255,0)']}
        locations={[0.25, 0.5, 0.75]}
        start={{ x: 0, y: 0.3 }}
        end={{ x: 1, y: 0.7 }}
        style={absoluteFillObject}
      />
    </Animated.View>
  );
}

const styles = StyleSheet.create({ band: { ...absoluteFillObject, pointerEvents: 'none' } });
