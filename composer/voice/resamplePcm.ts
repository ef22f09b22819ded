import { pcm16LeSamples } from './voiceLevel';

/** What the speech service listens to. */
export const VOICE_SAMPLE_RATE = 16_000;

/** Signed 16-bit mono at any rate becomes 16 kHz: each new sample is the mean of the time that it covers. */
export function resamplePcm(pcm: Uint8Array, sampleRate: number): Uint8Array {
  if (!(sampleRate > 0) || pcm.length % 2) throw new Error(`${pcm.length} bytes at ${sampleRate} Hz are no PCM`);
  if (sampleRate === VOICE_SAMPLE_RATE) return pcm;

  const samples = pcm16LeSamples(pcm);
  const sums = new Float64Array(samples.length + 1);
  samples.forEach((sample, index) => (sums[index + 1] = sums[index]! + sample));
  const sumUntil = (position: number) => {
    const whole = Math.min(Math.floor(position), samples.length);
    return sums[whole]! + (position - whole) * (samples[whole] ?? 0);
  };

  const step = sampleRate / VOICE_SAMPLE_RATE;
  const resampled = Int16Array.from({ length: Math.round(samples.length / step) }, (_, index) =>
    Math.round(((sumUntil((index + 1) * step) - sumUntil(index * step)) / step) * 32768),
  );
  return new Uint8Array(resampled.buffer);
}
