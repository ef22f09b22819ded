import { fromByteArray } from 'base64-js';

import { microphone, type MicrophoneSound } from '@/platform/microphone';

import { pcm16LeToRmsLevel } from './voiceLevel';
import { voiceLog } from './voiceLog';

export interface CaptureFrame {
  /** Signed 16-bit little-endian mono samples, in Base64. */
  pcm: string;
  /** From 0 to 1. */
  level?: number;
  sampleRate: number;
}

interface CaptureOptions {
  sampleRate: number;
  channelCount: number;
  frameDurationMs: number;
  levelMeter: boolean;
}

/** Devices deliver buffers of any length; what does not fill a frame begins the next one. */
function createFrameCutter(frameDurationMs: number, deliver: (sound: MicrophoneSound) => void) {
  let rest = new Uint8Array(0);
  return ({ pcm, sampleRate }: MicrophoneSound) => {
    const bytes = new Uint8Array(rest.length + pcm.length);
    bytes.set(rest);
    bytes.set(pcm, rest.length);
    const frameBytes = 2 * Math.max(1, Math.round((sampleRate * frameDurationMs) / 1000));
    let start = 0;
    for (; start + frameBytes <= bytes.length; start += frameBytes) {
      deliver({ pcm: bytes.slice(start, start + frameBytes), sampleRate });
    }
    rest = bytes.slice(start);
  };
}

const frameListeners = new Set<(frame: CaptureFrame) => void>();
const errorListeners = new Set<(message: string) => void>();

function listen<T>(listeners: Set<T>, listener: T) {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

let running: { end?: () => Promise<void> } | undefined;

/** The one microphone of the device, cut into frames. */
export const voiceCapture = {
  isAvailable: () => microphone.isAvailable(),
  requestPermission: () => microphone.requestPermission(),
  onFrame: (listener: (frame: CaptureFrame) => void) => listen(frameListeners, listener),
  onError: (listener: (message: string) => void) => listen(errorListeners, listener),
  logProbe: (label: string) => voiceLog('capture probe', label, { available: microphone.isAvailable() }),

  async start({ sampleRate, frameDurationMs, levelMeter }: CaptureOptions) {
    const capture: typeof running = {};
    running = capture;
    const cut = createFrameCutter(frameDurationMs, (frame) => {
      const level = levelMeter ? pcm16LeToRmsLevel(frame.pcm) : undefined;
      frameListeners.forEach((listener) =>
        listener({ pcm: fromByteArray(frame.pcm), level, sampleRate: frame.sampleRate }),
      );
    });
    const end = await microphone.record(sampleRate, (sound) => {
      if (running !== capture) return;
      try {
        cut(sound);
      } catch (error) {
        errorListeners.forEach((listener) => listener(String(error)));
      }
    });
    // Stopped or replaced while the device was still starting.
    if (running !== capture) return end();
    capture.end = end;
  },

  async stop() {
    const stopped = running;
    running = undefined;
    await stopped?.end?.();
  },
};
