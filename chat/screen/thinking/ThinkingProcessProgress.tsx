/*
 * Shows `target` as a thin gradient bar with a blurred glow around it and a sheen that runs along
 * it. The fill is animated as a percentage of the track, while the glow and the sheen need the
 * track's width in layout units, which the parent measures and passes in. Until that width is
 * known the fill moves alone.
 */
import { LinearGradient, type LinearGradientProps } from 'expo-linear-gradient';
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';

import { THINKING_CARD_COLORS, THINKING_CARD_GRADIENT } from '@/chat/text/styles';
import { useAppColorScheme } from '@/shell/ui-kit/theme';

const TRACK_HEIGHT = 2;
const GLOW_HEIGHT = 14;
const SHEEN_WIDTH = 88;
const FILL_MS = 520;
const SHEEN_MS = 2200;

const fromLeftToRight = { start: { x: 0, y: 0 }, end: { x: 1, y: 0 } } satisfies Partial<LinearGradientProps>;

interface ThinkingProcessProgressProps {
  /** Between 0 and 1. */
  target: number;
  done: boolean;
  /** Of the track; 0 until it is known. */
  width: number;
}

/** A thin bar that creeps towards the end of the thinking. */
export function ThinkingProcessProgress({ target, done, width }: ThinkingProcessProgressProps) {
  const scheme = useAppColorScheme();
  const progress = useSharedValue(0);
  // A new target starts from wherever the bar stands, so a change during the 520 ms bends the
  // movement instead of restarting it at 0.
  useEffect(() => {
    progress.set(withTiming(target, { duration: FILL_MS, easing: Easing.out(Easing.cubic) }));
  }, [progress, target]);
  const fillStyle = useAnimatedStyle(() => ({ width: `${progress.get() * 100}%` }));
  // Follows the target and not the animated value: at a width of 372 and a target of 0.5 it is 186
  // at once, while the fill is still on its way.
  const glowWidth = Math.round(width * target);

  // The glow lies outside the track, whose hidden overflow would cut it to a height of 2. The
  // sheen lies inside the fill, so it is seen only on the filled part although it travels the
  // whole width.
  return (
    <View style={{ height: TRACK_HEIGHT, marginTop: 1, marginBottom: 8 }}>
      {glowWidth > 0 && (
        <View style={[styles.glowLayer, { opacity: done ? 0.18 : 0.24 }]}>
          <LinearGradient
            {...fromLeftToRight}
            colors={THINKING_CARD_GRADIENT}
            style={[styles.bar, { width: glowWidth }]}
          />
        </View>
      )}
      <View style={[styles.track, { backgroundColor: THINKING_CARD_COLORS.progressTrack[scheme] }]}>
        <Animated.View style={[styles.fill, fillStyle]}>
          <LinearGradient {...fromLeftToRight} colors={THINKING_CARD_GRADIENT} style={StyleSheet.absoluteFill} />
          {!done && width > 0 && <Sheen width={width} />}
        </Animated.View>
      </View>
    </View>
  );
}

/** Runs along the bar again and again. */
const Sheen = ({ width }: { width: number }) => (
  <Animated.View
    style={{
      width: SHEEN_WIDTH,
      height: TRACK_HEIGHT,
      animationName: {
        from: { transform: [{ translateX: -SHEEN_WIDTH }] },
        to: { transform: [{ translateX: width }] },
      },
      animationDuration: SHEEN_MS,
      animationTimingFunction: 'ease-in-out',
      animationIterationCount: 'infinite',
    }}
  >
    <LinearGradient
      {...fromLeftToRight}
      colors={['rgba(255,255,255,0)', 'rgba(255,255,255,0.58)', 'rgba(255,255,255,0)']}
      locations={[0, 0.48, 1]}
      style={{ flex: 1 }}
    />
  </Animated.View>
);

/**
 * The glow layer is centred on the track: (2 - 14) / 2 puts its top 6 above it.
 */
const styles = StyleSheet.create({
  track: { flex: 1, borderRadius: TRACK_HEIGHT / 2, overflow: 'hidden' },
  fill: { height: TRACK_HEIGHT, overflow: 'hidden' },
  glowLayer: {
    position: 'absolute',
    left: 0,
    right: 0,
    top: (TRACK_HEIGHT - GLOW_HEIGHT) / 2,
    height: GLOW_HEIGHT,
    justifyContent: 'center',
    filter: 'blur(4px)',
    pointerEvents: 'none',
  },
  bar: { height: TRACK_HEIGHT },
});
