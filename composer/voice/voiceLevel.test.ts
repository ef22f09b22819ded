/*
 * Checks the level and wave arithmetic with fixed numbers, from raw samples through the loudness
 * curve to bar heights, with no microphone or render loop.
 */
import {
  advanceWavePhase,
  blendVoiceMeterLevel,
  computeVoiceWaveBarHeights,
  computeWaveformBarTargets,
  normalizeVoiceLevel,
  perceptualVoiceLevel,
  smoothWaveBarHeights,
  stepVoiceWaveAmplitude,
} from './voiceLevel';

/**
 * Rounding to 16 bits shifts a sample slightly, hence the tolerance of three places below.
 */
const pcm = (...samples: number[]) => new Uint8Array(Int16Array.from(samples, (s) => Math.round(s * 32768)).buffer);

test.each([
  [0.0018, 0],
  [0.0019, 0.038],
  [0.004, 0.08],
  [0.02, 0.41],
  [0.13, 1],
  [0.7, 1],
])('a level of %d is heard as %d', (level, heard) => {
  expect(perceptualVoiceLevel(level)).toBeCloseTo(heard, 5);
});

test('the level of a frame joins what the microphone reports and what the samples hold', () => {
  const quiet = pcm(0.1, -0.1);
  expect(normalizeVoiceLevel()).toBe(0);
  expect(normalizeVoiceLevel(1.7)).toBe(1);
  expect(normalizeVoiceLevel(-1, quiet)).toBeCloseTo(0.1, 3);
  // NaN counts as no report, so the root mean square of the samples, 0.1, is the answer.
  expect(normalizeVoiceLevel(NaN, quiet)).toBeCloseTo(0.1, 3);
  expect(normalizeVoiceLevel(0.4, quiet)).toBe(0.4);

  expect(blendVoiceMeterLevel(0.5)).toBe(0.5);
  // One sample of 0.3 among nine gives a root mean square of 0.1.
  expect(blendVoiceMeterLevel(0.5, pcm(0.3, 0, 0, 0, 0, 0, 0, 0, 0))).toBeCloseTo(0.2484, 3);
});

test('the wave rises faster than it sinks, and its phase stays within one turn', () => {
  expect(stepVoiceWaveAmplitude(0, 1)).toBeCloseTo(0.58);
  expect(stepVoiceWaveAmplitude(1, 0)).toBeCloseTo(0.74);
  expect(advanceWavePhase(6.2, 0.11)).toBeCloseTo(6.31 - 2 * Math.PI);
});

test('bars rest in silence, swing in the middle and hardly move at the ends', () => {
  // At phase 0 the shimmer adds at most 0.015 * 18 = 0.27 to the resting 4.
  const silent = computeVoiceWaveBarHeights(0, 0, 24);
  expect([silent[0], silent.at(-1)]).toEqual([4, expect.closeTo(4)]);
  expect(Math.max(...silent)).toBeLessThan(4.6);

  const loud = computeVoiceWaveBarHeights(1, 0, 24);
  expect(Math.max(...loud)).toBeCloseTo(20.7, 0);
  expect(Math.min(...loud)).toBeGreaterThanOrEqual(4);

  // A single bar has no row to be placed in; its position is taken as 0 instead of 0 / 0.
  expect(computeVoiceWaveBarHeights(1, Math.PI / 2, 1)).toHaveLength(1);
  expect(Math.max(...computeWaveformBarTargets(1, 0, 24, 0, 9))).toBe(9);
  // Rising uses 0.5 * 1.35 = 0.675 of the gap, so 10 becomes 16.75; the second bar has no current
  // height and starts from rest.
  expect(smoothWaveBarHeights([10], [20, 4], 0.5, 2)).toEqual([16.75, 4]);
});
