/*
 * Carries a sound level from raw samples to the heights of a row of bars. The samples give a root
 * mean square and a peak, which are mixed with the reported level and bent by a curve into an
 * amplitude from 0 to 1. That amplitude is eased from frame to frame and sets how fast the phase
 * moves; amplitude and phase together give the heights. No state is kept here: callers hold the
 * last amplitude, phase and heights and pass them back in.
 */
import { clamp } from '@/service/utils/clamp';

export const VOICE_WAVE_BAR_COUNT = 24;
export const VOICE_WAVE_MIN_BAR_HEIGHT = 4;
/** Added to the height at rest. */
export const VOICE_WAVE_MAX_BAR_HEIGHT = 18;
export const VOICE_WAVE_MAX_AMPLITUDE = 1;
/** Radians for each display frame at full depth. */
export const VOICE_WAVE_RAF_PHASE_SHIFT = 0.11;
export const VOICE_WAVE_RAF_ATTACK_ALPHA = 0.58;
export const VOICE_WAVE_RAF_RELEASE_ALPHA = 0.26;
export const VOICE_WAVE_LEVEL_STALE_MS = 140;
export const VOICE_WAVE_LEVEL_STALE_DECAY = 0.9;
/** How much the bars shrink towards both ends of the row. */
export const VOICE_WAVE_POSITION_PARABOLA = 0.95;
export const VOICE_WAVE_SIN_CYCLES = 4;
export const VOICE_LEVEL_NOISE_FLOOR = 0.0018;

/** Below this depth the bars shimmer, so that silence does not look like a stop. */
const AMBIENT_DEPTH = 0.06;

/** Loudness as it is heard: pairs of level and result, straight lines between them. */
export const VOICE_LEVEL_CURVE: readonly (readonly [level: number, heard: number])[] = [
  [0, 0],
  [0.004, 0.08],
  [0.009, 0.2],
  [0.016, 0.34],
  [0.024, 0.48],
  [0.034, 0.6],
  [0.048, 0.72],
  [0.068, 0.84],
  [0.095, 0.94],
  [0.13, 1],
];

const clamp01 = (value: number) => clamp(value, 0, 1);

/** Signed 16-bit little-endian samples as numbers from -1 to 1. */
export function pcm16LeSamples(pcm: Uint8Array): Float32Array {
  // The array may be a window into a larger buffer, so its offset must be passed on; a DataView
  // also reads from odd offsets, which an Int16Array refuses.
  const view = new DataView(pcm.buffer, pcm.byteOffset, pcm.byteLength);
  // The shift drops an odd last byte, which would be half a sample.
  return Float32Array.from({ length: pcm.byteLength >> 1 }, (_, index) => view.getInt16(index * 2, true) / 32768);
}

export function pcm16LeToRmsLevel(pcm: Uint8Array): number {
  const samples = pcm16LeSamples(pcm);
  // Without this an empty buffer would divide 0 by 0 and give NaN.
  if (!samples.length) return 0;
  return Math.sqrt(samples.reduce((sum, sample) => sum + sample * sample, 0) / samples.length);
}

export const pcm16LeToPeakLevel = (pcm: Uint8Array): number =>
  pcm16LeSamples(pcm).reduce((peak, sample) => Math.max(peak, Math.abs(sample)), 0);

/** The microphone's own level may be missing or no number; the samples then speak alone. */
export function normalizeVoiceLevel(level?: number | null, pcm?: Uint8Array | null): number {
  // NaN and infinite levels count as 0, so they cannot win the Math.max below.
  const reported = typeof level === 'number' && Number.isFinite(level) ? level : 0;
  return clamp01(Math.max(reported, pcm ? pcm16LeToRmsLevel(pcm) : 0));
}

/**
 * The weights sum to 1 at both steps, so inputs from 0 to 1 stay in that range. The peak lets a
 * short click show that the mean would hide.
 */
export function blendVoiceMeterLevel(level: number, pcm?: Uint8Array | null): number {
  if (!pcm?.length) return clamp01(level);
  return clamp01(level * 0.15 + (pcm16LeToRmsLevel(pcm) * 0.48 + pcm16LeToPeakLevel(pcm) * 0.52) * 0.85);
}

export function perceptualVoiceLevel(level: number): number {
  // Written as a negation so that NaN also ends here as 0.
  if (!(level > VOICE_LEVEL_NOISE_FLOOR)) return 0;
  // Relies on the curve rising in level. The first pair is at 0, below the noise floor, so a match
  // has index 1 or more and next - 1 exists. For 0.02 the pairs are 0.016 and 0.024: halfway from
  // 0.34 to 0.48 is 0.41.
  const next = VOICE_LEVEL_CURVE.findIndex(([end]) => level < end);
  if (next < 0) return 1;
  const [start, from] = VOICE_LEVEL_CURVE[next - 1]!;
  const [end, to] = VOICE_LEVEL_CURVE[next]!;
  return from + ((level - start) / (end - start)) * (to - from);
}
export const amplifyVoiceLevel = perceptualVoiceLevel;

export const volumeToWaveAmplitude = (level: number, pcm?: Uint8Array | null): number =>
  perceptualVoiceLevel(blendVoiceMeterLevel(level, pcm)) * VOICE_WAVE_MAX_AMPLITUDE;

export const blendVoiceWaveEnvelope = (smoothed: number, peak: number): number => smoothed * 0.5 + peak * 0.5;

/**
 * Covers a share of the gap to the target, so equal calls come ever closer to it: from 0 to 1 the
 * first gives 0.58, the second 0.58 + 0.42 * 0.58 = 0.82.
 */
export const stepVoiceWaveAmplitude = (
  display: number,
  target: number,
  attack = VOICE_WAVE_RAF_ATTACK_ALPHA,
  release = VOICE_WAVE_RAF_RELEASE_ALPHA,
): number => display + (target - display) * (target >= display ? attack : release);

// The functions marked as worklets run in the render loop.

export function resolveVoiceWaveDepth(amplitude: number): number {
  'worklet';
  return Math.min(1, Math.max(0, amplitude / VOICE_WAVE_MAX_AMPLITUDE));
}

/**
 * Silence still moves the phase, at half speed: 0.055 at depth 0, 0.11 at depth 1.
 */
export const voiceWavePhaseShiftForAmplitude = (display: number): number =>
  VOICE_WAVE_RAF_PHASE_SHIFT * (0.5 + 0.5 * resolveVoiceWaveDepth(display));

/**
 * Takes off one turn at most, so the step must be no larger than a turn and the phase must start
 * within one.
 */
export function advanceWavePhase(phase: number, step = 0.3): number {
  const next = phase + step;
  return next > 2 * Math.PI ? next - 2 * Math.PI : next;
}

export function computeWaveformBarTargets(
  amplitude: number,
  phase: number,
  count = VOICE_WAVE_BAR_COUNT,
  maxAdded = VOICE_WAVE_MAX_BAR_HEIGHT,
  rest = VOICE_WAVE_MIN_BAR_HEIGHT,
): number[] {
  'worklet';
  // A worklet can directly call only functions that are worklets too, so what is called here needs
  // the directive as well.
  const depth = resolveVoiceWaveDepth(amplitude);
  // The shimmer lies between 0 and 0.03 in silence and fades out in a straight line until depth
  // 0.06.
  const ambient = 0.03 * (0.5 + 0.5 * Math.sin(0.7 * phase)) * Math.max(0, 1 - depth / AMBIENT_DEPTH);
  const waveDepth = Math.min(1, depth + ambient);
  const heights: number[] = [];
  for (let bar = 0; bar < count; bar += 1) {
    const position = count > 1 ? bar / (count - 1) : 0;
    const centred = 2 * position - 1;
    // 1 in the middle of the row and 0.05 at both ends.
    const positionFactor = 1 - centred * centred * VOICE_WAVE_POSITION_PARABOLA;
    const angle = position * Math.PI * VOICE_WAVE_SIN_CYCLES + phase;
    // Between 0.88 and 1; the bar index in the angle keeps neighbours from looking alike.
    const ripple = 0.88 + 0.12 * Math.abs(Math.sin(1.55 * angle + 0.42 * bar));
    heights.push(rest + waveDepth * maxAdded * Math.abs(Math.sin(angle)) * positionFactor * ripple);
  }
  return heights;
}

export function computeVoiceWaveBarHeights(amplitude: number, phase: number, count: number): number[] {
  'worklet';
  return computeWaveformBarTargets(amplitude, phase, count, VOICE_WAVE_MAX_BAR_HEIGHT, VOICE_WAVE_MIN_BAR_HEIGHT);
}

export const createIdleVoiceBarHeights = (count = VOICE_WAVE_BAR_COUNT): number[] =>
  Array.from({ length: count }, () => VOICE_WAVE_MIN_BAR_HEIGHT);

export function smoothWaveBarHeights(
  current: readonly number[],
  targets: readonly number[],
  factor = 0.45,
  count = VOICE_WAVE_BAR_COUNT,
): number[] {
  return createIdleVoiceBarHeights(count).map((rest, bar) => {
    const height = current[bar] ?? rest;
    const target = targets[bar] ?? rest;
    // Rising bars take 1.35 times the factor, capped at 1 so that they cannot overshoot; the
    // default 0.45 becomes 0.6075.
    return height + (target - height) * (target > height ? Math.min(1, factor * 1.35) : factor);
  });
}
