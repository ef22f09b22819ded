/*
 * Lays a simulated screen over a card: a colour wash, a grid with a stepped frame, a sweeping
 * light, flickering scanlines and, once the account row is measured, tear bands across it. Sweep
 * and flicker run on clocks of their own, whereas the tear bands follow a clock from the caller,
 * so that they can move together with the row. Animated styles turn each clock's phase into
 * opacity and offset through the samplers of `paperFrames`. The layer takes no touches and is
 * hidden from screen readers.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, View } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import Svg, { Path } from 'react-native-svg';

import { absoluteFillObject } from '@/service/utils/absoluteFillObject';

import { useLoopClock } from '../kit/useLoopClock';
import { sampleFlicker, sampleTear, sweepOffset, sweepOpacity } from './paperFrames';

/**
 * The vertical place of a row inside the card. The bands run the full width, so no x or width is
 * needed.
 */
export interface RowRect {
  y: number;
  height: number;
}

interface QuintaraPaperScreenFxProps {
  width: number;
  height: number;
  /**
   * Must match the corners of the card beneath, because this layer clips its own content with it.
   */
  radius: number;
  /** Where the account row stands; the tear bands wait for it. */
  contentRect?: RowRect | null;
  /**
   * Read as a phase from 0 to 1.
   */
  tearClock: SharedValue<number>;
}

/**
 * The two periods share no factor above 100 ms, so sweep and flicker come back to the same
 * combination only after 628.8 seconds, and the effect does not look like one short loop.
 */
const SWEEP_PERIOD_MS = 4800;
const FLICKER_PERIOD_MS = 13_100;
const GRID_STEP = 4;
const SCANLINE_STEP = 3;

// Each shape of a drawing is a native view, so a whole set of lines is one path.
const lines = (length: number, step: number, line: (at: number) => string) =>
  Array.from({ length: Math.ceil(length / step) }, (_, index) => line(index * step)).join('');
/**
 * Each line is a filled rectangle one point wide, not a stroke. A width of 10 with a step of 4
 * gives ceil(2.5) = 3 lines, at x = 0, 4 and 8.
 */
const columns = (w: number, h: number, step: number) => lines(w, step, (x) => `M${x} 0h1v${h}h-1z`);
const rows = (w: number, h: number, step: number) => lines(h, step, (y) => `M0 ${y}h${w}v1H0z`);

/**
 * An outline 5 points inside the edges whose corners climb in two steps of 4. At 100 by 60 the top
 * edge runs from x = 13 to 87 and the right edge from y = 13 to 47. Sides shorter than 26 would
 * make the edges run backwards.
 */
const steppedFrame = (w: number, h: number) => `M5 13h4v-4h4v-4H${w - 13}v4h4v4h4V${h - 13}h-4v4h-4v4H13v-4h-4v-4h-4z`;

/** Makes the card of a paper account look like a simulated display. It moves without being drawn again. */
export function QuintaraPaperScreenFx({ width, height, radius, contentRect, tearClock }: QuintaraPaperScreenFxProps) {
  // The hooks stand before the early return below, since React needs the same hooks in the same
  // order at each render, measured or not.
  const sweepClock = useLoopClock(SWEEP_PERIOD_MS);
  const flickerClock = useLoopClock(FLICKER_PERIOD_MS);
  const sweep = useAnimatedStyle(() => ({
    opacity: sweepOpacity(sweepClock.get()),
    transform: [{ translateY: sweepOffset(sweepClock.get(), height) }],
  }));
  const flicker = useAnimatedStyle(() => ({ opacity: sampleFlicker(flickerClock.get()) }));

  // Before the first layout the size is 0 by 0, and there is nothing to cover.
  if (width <= 0 || height <= 0) return null;
  return (
    <View testID="paper-screen-effect" aria-hidden style={[styles.screen, { borderRadius: radius }]}>
      <LinearGradient
        colors={['rgba(146,201,255,0.12)', 'rgba(111,174,244,0.04)', 'rgba(0,0,0,0)', 'rgba(37,110,187,0.09)']}
        locations={[0, 0.35, 0.57, 1]}
        start={{ x: 0, y: 0 }}
        end={{ x: 1, y: 1 }}
        style={absoluteFillObject}
      />
      <Svg width={width} height={height} style={absoluteFillObject}>
        <Path d={columns(width, height, GRID_STEP)} fill="rgba(11,33,60,0.12)" />
        <Path d={rows(width, height, GRID_STEP)} fill="rgba(161,208,255,0.055)" />
        <Path d={steppedFrame(width, height)} fill="none" stroke="rgba(166,212,255,0.2)" strokeWidth={1} />
      </Svg>
      <Animated.View style={[absoluteFillObject, sweep]}>
        <LinearGradient
          colors={[
            'rgba(116,175,255,0)',
            'rgba(147,198,255,0.09)',
            'rgba(192,224,255,0.20)',
            'rgba(140,194,250,0.10)',
            'rgba(113,171,243,0)',
          ]}
          locations={[0.29, 0.44, 0.5, 0.56, 0.72]}
          style={{ height: 0.9 * height }}
        />
      </Animated.View>
      <Animated.View style={[absoluteFillObject, flicker]}>
        <Svg width={width} height={height}>
          <Path d={rows(width, height, SCANLINE_STEP)} fill="rgba(3,16,35,0.34)" />
        </Svg>
      </Animated.View>
      {contentRect ? <TearBands row={contentRect} clock={tearClock} /> : null}
    </View>
  );
}

/**
 * A component of its own, so that its hook exists only while there is a row; a hook cannot be
 * called conditionally in the parent.
 */
function TearBands({ row, clock }: { row: RowRect; clock: SharedValue<number> }) {
  const tear = useAnimatedStyle(() => {
    const { opacity, dx, dy } = sampleTear(clock.get());
    return { opacity, transform: [{ translateX: dx }, { translateY: dy }] };
  });
  // The box reaches 6 points above and below the row, and the band heights are percentages of it.
  // A row of 48 gives a box of 60, with the first band 10.8 from its top and 1.8 high.
  return (
    <Animated.View style={[styles.tearBox, { top: row.y - 6, height: row.height + 12 }, tear]}>
      <View style={[styles.band, { top: '18%', height: '3%', backgroundColor: 'rgba(136,191,255,0.38)' }]} />
      <View style={[styles.band, { top: '62%', height: '4%', backgroundColor: 'rgba(159,211,247,0.28)' }]} />
    </Animated.View>
  );
}

/**
 * The box overhangs the card by 10 on both sides, more than the largest sideways jump of 4 in the
 * tear table, so no band shows an end inside the card.
 */
const styles = StyleSheet.create({
  screen: { ...absoluteFillObject, overflow: 'hidden', pointerEvents: 'none' },
  tearBox: { position: 'absolute', left: -10, right: -10 },
  band: { position: 'absolute', left: 0, right: 0 },
});
