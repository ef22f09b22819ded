/*
 * Records speech: captured buffers arrive as base64, give a level for the wave, are brought to the
 * service's sample rate and go to a frame handler or wait in a short queue. The recorders share
 * one microphone through a chain of promises at module level, in which a start or stop begins when
 * the one before has settled or timed out. A running number tells which start is the newest, and a
 * recorder's stop reaches the microphone only while its number is still that one. Handlers last
 * until the stop and must be set again for the next recording.
 */
import { toByteArray } from 'base64-js';

import { requestVoiceMicPermission } from './micPermission';
import { resamplePcm, VOICE_SAMPLE_RATE } from './resamplePcm';
import { type CaptureFrame, voiceCapture } from './voiceCapture';
import { normalizeVoiceLevel } from './voiceLevel';
import { voiceLog, voiceLogWarn } from './voiceLog';

const START_LIMIT_MS = 10_000;
/** 2.4 seconds of dictation. */
const PENDING_FRAMES = 120;
const LOG_EVERY = 5;

type FrameHandler = (pcm: Uint8Array) => void;
/** Gets the samples as they were captured. */
type LevelHandler = (level: number, pcm: Uint8Array) => void;

export const isStreamAudioAvailable = () => voiceCapture.isAvailable();

// All recorders share one microphone. Its starts and stops run one after the other, in the order of the calls.
let turns: Promise<unknown> = Promise.resolve();
let starts = 0;

/**
 * The caller sees a failed stop, but the chain swallows it; a rejected chain would keep all later
 * turns from running.
 */
function stopInTurn(): Promise<void> {
  const stopped = turns.then(() => voiceCapture.stop());
  turns = stopped.catch(() => undefined);
  return stopped;
}

/** Each start ends older captures first, so that a late stop of an old one would only silence the new one. */
async function stopCapture(start: number) {
  // A newer start has taken over the microphone, and a stop now would end that capture.
  if (start !== starts || !isStreamAudioAvailable()) return;
  try {
    await stopInTurn();
  } catch {
    // Nothing is left to be done for a capture that won't stop.
  }
}

/** Resolves with the number of the capture. */
export async function nativeStartWithTimeout(frameDurationMs: number): Promise<number> {
  const number = ++starts;
  const calledAt = Date.now();
  let expired = false;
  voiceLog('recorder native start call');

  // If the limit passes while this still waits for its turn, the microphone is not opened at all.
  // If it passes during the start, the late capture is stopped, unless a newer start exists.
  const started = turns.then(async () => {
    if (expired) return;
    await voiceCapture.start({ sampleRate: VOICE_SAMPLE_RATE, channelCount: 1, frameDurationMs, levelMeter: true });
    // Nobody waits for it any more.
    if (expired) await stopCapture(number);
  });
  // The limit counts from the call, so time spent waiting for the turn is included.
  const bounded = new Promise<void>((resolve, reject) => {
    const timer = setTimeout(() => {
      expired = true;
      reject(new Error('native_recorder_start_timeout'));
    }, START_LIMIT_MS);
    started.then(resolve, reject).finally(() => clearTimeout(timer));
  });
  // The chain follows the bounded promise, so a start that hangs blocks others for ten seconds at
  // most. It also lets the late stop above get its turn: waiting on the start itself, it would
  // wait for its own end.
  turns = bounded.catch(() => undefined);
  await bounded;
  voiceLog('recorder native start done', { ms: Date.now() - calledAt });
  return number;
}

/**
 * A failed stop is logged and not thrown, so a start that calls this goes on regardless.
 */
export async function resetNativeRecorder() {
  try {
    await stopInTurn();
    voiceLog('recorder native pre-stop ok');
  } catch (error) {
    voiceLogWarn('recorder native pre-stop', error);
  }
}

/** Turns the microphone into frames for the speech service, and keeps them until somebody takes them. */
export class VoicePcmRecorder {
  private stopListening = () => {};
  private pending: Uint8Array[] = [];
  private frameHandler?: FrameHandler;
  private levelHandler?: LevelHandler;
  private active = false;
  private capture = 0;
  private frames = 0;
  private firstFrameLogged = false;

  /** The frames that have waited come first. Without a handler, frames wait again. */
  setFrameHandler(handler?: FrameHandler | null) {
    this.frameHandler = handler ?? undefined;
    if (!handler) return;
    const waiting = this.pending;
    // Emptied before the frames are handed over, so a handler that calls back into this method
    // does not get them twice.
    this.pending = [];
    waiting.forEach((frame) => handler(frame));
  }

  setLevelHandler(handler?: LevelHandler | null) {
    this.levelHandler = handler ?? undefined;
  }

  async start(frameDurationMs = 100, { skipPermissionCheck = false } = {}) {
    if (!isStreamAudioAvailable()) throw new Error('native_recorder_unavailable');
    if (this.active) {
      voiceLogWarn('recorder start skipped, already active');
      return;
    }
    if (!skipPermissionCheck && !(await requestVoiceMicPermission())) throw new Error('mic_permission_denied');
    await resetNativeRecorder();

    // Subscribed before the native start, so that frames sent while it completes are received;
    // they wait if no handler is set.
    const subscriptions = [
      voiceCapture.onFrame((frame) => this.receive(frame)),
      voiceCapture.onError((message) => voiceLogWarn('recorder native error', message)),
    ];
    this.stopListening = () => subscriptions.forEach((unsubscribe) => unsubscribe());
    voiceLog('recorder start', { frameDurationMs });
    try {
      // Kept for stop(), which passes it on to show which capture it means.
      this.capture = await nativeStartWithTimeout(frameDurationMs);
    } catch (error) {
      this.stopListening();
      voiceLogWarn('recorder native start failed', error);
      throw error;
    }
    // Set only after success, so a failed start can be tried again and needs no stop.
    this.active = true;
    voiceLog('recorder started');
  }

  async stop() {
    if (!this.active) return;
    voiceLog('recorder stop');
    // Cleared before anything is awaited, so a second call returns at once. Frames still waiting
    // are thrown away.
    this.active = false;
    this.stopListening();
    this.frames = 0;
    this.firstFrameLogged = false;
    this.frameHandler = undefined;
    this.levelHandler = undefined;
    this.pending = [];
    await stopCapture(this.capture);
  }

  /**
   * The level goes out first, with the samples at their captured rate, so a frame that fails to
   * convert still moves the wave. Such a frame is dropped and the recording goes on.
   */
  private receive({ pcm, level, sampleRate }: CaptureFrame) {
    const bytes = toByteArray(pcm);
    const normalized = normalizeVoiceLevel(level, bytes);
    this.logLevel({
      nativeLevel: level,
      pcmLevel: normalizeVoiceLevel(undefined, bytes),
      normalized,
      hasLevelHandler: Boolean(this.levelHandler),
    });
    this.levelHandler?.(normalized, bytes);

    let frame: Uint8Array;
    try {
      frame = resamplePcm(bytes, sampleRate);
    } catch (error) {
      voiceLogWarn('recorder resample failed', sampleRate, error);
      return;
    }
    if (!this.firstFrameLogged) {
      this.firstFrameLogged = true;
      voiceLog('recorder first frame', {
        inputSampleRate: sampleRate,
        inputBytes: bytes.length,
        outputBytes: frame.length,
        targetSampleRate: VOICE_SAMPLE_RATE,
      });
    }
    // The queue keeps the newest frames: with 120 waiting, the next one pushes out the oldest.
    if (this.frameHandler) this.frameHandler(frame);
    else this.pending = [...this.pending, frame].slice(-PENDING_FRAMES);
  }

  /**
   * Logs the first frame, then the 5th, 10th and so on, counted afresh after a stop.
   */
  private logLevel(record: Record<string, unknown>) {
    this.frames += 1;
    if (this.frames === 1) voiceLog('recorder first level', record);
    else if (this.frames % LOG_EVERY === 0) voiceLog('recorder level', record);
  }
}
