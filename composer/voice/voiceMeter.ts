/*
 * Joins two rhythms: levels arrive whenever the microphone delivers them, while the wave moves on
 * each display frame. Hearing a level sets a target, and the frame loop eases the shown amplitude
 * towards it, advances the phase and publishes both. The two sides share one state object, which
 * is replaced and not changed in place. The loop ends by itself once listening is over, but the
 * last values stay on show until a reset.
 */
import type { SharedValue } from 'react-native-reanimated';

import {
  advanceWavePhase,
  blendVoiceWaveEnvelope,
  pcm16LeToRmsLevel,
  stepVoiceWaveAmplitude,
  VOICE_WAVE_LEVEL_STALE_DECAY,
  VOICE_WAVE_LEVEL_STALE_MS,
  voiceWavePhaseShiftForAmplitude,
  volumeToWaveAmplitude,
} from './voiceLevel';
import { voiceLog } from './voiceLog';

const LOG_EVERY = 5;
/**
 * Shared by all meters and by each reset, so its fields must not be written to.
 */
const SILENCE = { target: 0, display: 0, smoothed: 0, peak: 0, lastLevelAt: 0, levels: 0, wavePhase: 0 };

/** Two numbers for the render loop, which draws the wave from them. */
export interface VoiceWave {
  amplitude: SharedValue<number>;
  phase: SharedValue<number>;
}

/** Turns the levels of the microphone into a wave that rises fast and sinks slowly. */
export function createVoiceMeter(wave: VoiceWave, isListening: () => boolean) {
  let level = SILENCE;
  let frame: number | undefined;

  function publish() {
    wave.amplitude.set(level.display);
    wave.phase.set(level.wavePhase);
  }

  function step() {
    // This handle is used up; clearing it lets a later start schedule the loop again after an
    // early return.
    frame = undefined;
    if (!isListening()) return;
    const stale = level.levels > 0 && performance.now() - level.lastLevelAt > VOICE_WAVE_LEVEL_STALE_MS;
    // The lowered target is stored, so the decay adds up per frame: 0.5, 0.45, 0.405. A wave thus
    // sinks when levels stop coming.
    const target = stale ? level.target * VOICE_WAVE_LEVEL_STALE_DECAY : level.target;
    const display = stepVoiceWaveAmplitude(level.display, target);
    const wavePhase = advanceWavePhase(level.wavePhase, voiceWavePhaseShiftForAmplitude(display));
    level = { ...level, target, display, wavePhase };
    publish();
    frame = requestAnimationFrame(step);
  }

  return {
    start() {
      // A second start while a frame is scheduled does nothing, which keeps a single loop running.
      frame ??= requestAnimationFrame(step);
    },

    hear(raw: number, pcm?: Uint8Array) {
      if (!isListening()) return;
      const amplitude = volumeToWaveAmplitude(raw, pcm);
      // From silence, an amplitude of 1 gives smoothed 0.32 and peak 1, so the target is 0.66: the
      // peak answers at once, the mean holds steady.
      const smoothed = level.smoothed * 0.68 + amplitude * 0.32;
      const peak = Math.max(amplitude, level.peak * 0.82);
      const target = blendVoiceWaveEnvelope(smoothed, peak);
      level = { ...level, smoothed, peak, target, lastLevelAt: performance.now(), levels: level.levels + 1 };
      // Lets through the first level and then every fifth.
      if (level.levels !== 1 && level.levels % LOG_EVERY) return;
      const pcmRms = pcm?.length ? pcm16LeToRmsLevel(pcm) : undefined;
      voiceLog('wave level', { raw, pcmRms, amplitude, target, display: level.display, phase: level.wavePhase });
    },

    reset() {
      if (frame !== undefined) cancelAnimationFrame(frame);
      frame = undefined;
      level = SILENCE;
      publish();
    },
  };
}
