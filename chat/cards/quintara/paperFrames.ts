/** How the account row and its two ghosts stand from the phase `at` on. Offsets in points, skew in degrees. */
interface GlitchKeyframe {
  /**
   * The phase, from 0 to 1, at which this frame takes over. A table must be in ascending order,
   * since the search stops at the first frame that lies ahead.
   */
  at: number;
  tx: number;
  skew: number;
  opacity: number;
  g1dx: number;
  /**
   * At 0 the first ghost is invisible, whatever its offset `g1dx` says.
   */
  g1o: number;
  g2dx: number;
  g2o: number;
}

interface TearKeyframe {
  at: number;
  opacity: number;
  dx: number;
  dy: number;
}

/**
 * A list with at least one frame, which is why `frameAt` can take the first without a check.
 */
type Keyframes<Frame> = readonly [Frame, ...Frame[]];

const STEADY = { tx: 0, skew: 0, opacity: 1, g1dx: 0, g1o: 0, g2dx: 0, g2o: 0 };

/**
 * Three bursts of two frames each, starting at 0.195, 0.537 and 0.895 and each ended by a steady
 * frame. On the clock of 7900 ms the first lasts from 0.195 to 0.22, about 198 ms.
 */
export const GLITCH_KEYFRAMES: Keyframes<GlitchKeyframe> = [
  { at: 0, ...STEADY },
  { at: 0.19, ...STEADY },
  { at: 0.195, tx: -2.7, skew: -0.6, opacity: 0.85, g1dx: 3, g1o: 0.8, g2dx: -1, g2o: 0.45 },
  { at: 0.206, tx: 1.2, skew: 0, opacity: 0.96, g1dx: 0, g1o: 0, g2dx: -1.8, g2o: 0.65 },
  { at: 0.22, ...STEADY },
  { at: 0.53, ...STEADY },
  { at: 0.537, tx: 2.3, skew: 0.4, opacity: 0.88, g1dx: 0, g1o: 0, g2dx: -2.8, g2o: 0.75 },
  { at: 0.548, tx: -1, skew: 0, opacity: 0.98, g1dx: 1, g1o: 0.45, g2dx: 0, g2o: 0 },
  { at: 0.56, ...STEADY },
  { at: 0.89, ...STEADY },
  { at: 0.895, tx: -2, skew: 0, opacity: 0.87, g1dx: 2.5, g1o: 0.75, g2dx: 0, g2o: 0 },
  { at: 0.904, tx: 0.8, skew: 0, opacity: 0.96, g1dx: 0, g1o: 0, g2dx: 0, g2o: 0 },
  { at: 0.915, ...STEADY },
];

const NO_TEAR = { opacity: 0, dx: 0, dy: 0 };

/**
 * The `at` values are the same as in GLITCH_KEYFRAMES. Move one in both tables, or the bands and
 * the row no longer jump in the same instant.
 */
export const TEAR_KEYFRAMES: Keyframes<TearKeyframe> = [
  { at: 0, ...NO_TEAR },
  { at: 0.19, ...NO_TEAR },
  { at: 0.195, opacity: 0.9, dx: 4, dy: 0 },
  { at: 0.206, opacity: 0.45, dx: -3, dy: 5 },
  { at: 0.22, ...NO_TEAR },
  { at: 0.53, ...NO_TEAR },
  { at: 0.537, opacity: 0.8, dx: 0, dy: 3 },
  { at: 0.548, opacity: 0.3, dx: 0, dy: -2 },
  { at: 0.56, ...NO_TEAR },
  { at: 0.89, ...NO_TEAR },
  { at: 0.895, opacity: 0.9, dx: 4, dy: 0 },
  { at: 0.904, opacity: 0.45, dx: -3, dy: 5 },
  { at: 0.915, ...NO_TEAR },
];

/**
 * The scanlines rest at 0.23 between short jumps. On the period of 13,100 ms the dip from 0.171 to
 * 0.178 lasts about 92 ms.
 */
const FLICKER_KEYFRAMES: Keyframes<{ at: number; opacity: number }> = [
  { at: 0, opacity: 0.23 },
  { at: 0.167, opacity: 0.29 },
  { at: 0.171, opacity: 0.2 },
  { at: 0.178, opacity: 0.23 },
  { at: 0.49, opacity: 0.28 },
  { at: 0.495, opacity: 0.22 },
  { at: 0.502, opacity: 0.23 },
  { at: 0.836, opacity: 0.3 },
  { at: 0.844, opacity: 0.23 },
];

/** A faulty display jumps: nothing is interpolated. */
function frameAt<Frame extends { at: number }>(frames: Keyframes<Frame>, phase: number): Frame {
  'worklet';
  // The fallback for a phase before the first frame. Otherwise the last frame not after the phase
  // wins: 0.2 passes 0, 0.19 and 0.195, then stops at 0.206 and returns the frame of 0.195.
  let reached = frames[0];
  for (const frame of frames) {
    if (frame.at > phase) break;
    reached = frame;
  }
  return reached;
}

/**
 * The samplers run inside animated styles on the UI thread, so each function on the way, `frameAt`
 * included, needs the worklet directive. The result is an entry of the table itself and must not
 * be changed.
 */
export function sampleGlitch(phase: number): GlitchKeyframe {
  'worklet';
  return frameAt(GLITCH_KEYFRAMES, phase);
}

export function sampleTear(phase: number): TearKeyframe {
  'worklet';
  return frameAt(TEAR_KEYFRAMES, phase);
}

/** The opacity of the scanlines. */
export function sampleFlicker(phase: number): number {
  'worklet';
  return frameAt(FLICKER_KEYFRAMES, phase).opacity;
}

/**
 * Moves the light's box from 0.75 heights above its place to 0.75 below. The box is 0.9 heights
 * tall with its brightest line in the middle, so that line travels from -0.3 to 1.2 heights and
 * starts and ends outside the card.
 */
export function sweepOffset(phase: number, height: number): number {
  'worklet';
  return (-0.75 + 1.5 * phase) * height;
}

export function sweepOpacity(phase: number): number {
  'worklet';
  // Four straight pieces that meet at their borders: 0 to 0.85, on to 1, back to 0.85, and down to
  // 0. A phase of 0.06 gives 0.425, 0.29 gives 0.925, and 0.86 gives 0.425 again. Changing a
  // border means changing the divisor beside it.
  if (phase < 0.12) return (phase / 0.12) * 0.85;
  if (phase < 0.46) return 0.85 + ((phase - 0.12) / 0.34) * 0.15;
  if (phase < 0.8) return 1 - ((phase - 0.46) / 0.34) * 0.15;
  if (phase < 0.92) return 0.85 * (1 - (phase - 0.8) / 0.12);
  // Dark for the last 8 percent, so the jump back to the top is not seen.
  return 0;
}
