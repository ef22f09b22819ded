/*
 * Drives the recorder against a fake microphone and checks what reaches its handlers and in which
 * order captures start and stop. The first tests feed buffers in and look at frames and levels.
 * The later ones let starts hang or overlap, with fake or real timers, to check that captures take
 * turns and that an old one cannot disturb a newer one.
 */
import { TestStream } from './testMicrophone';
import { resetNativeRecorder, VoicePcmRecorder } from './voiceRecorder';

// Jest lifts this call above the imports, so the factory has to load the fake itself.
jest.mock('expo-audio', () => require('./testMicrophone').testAudio);

/**
 * 320 samples of 16 bits are 640 bytes, or 20 ms at 16 kHz.
 */
const frameOf = (value: number, length = 320) => new Array<number>(length).fill(value);
/** Each test frame holds one value throughout. */
const valueOf = (pcm: Uint8Array) => new DataView(pcm.buffer, pcm.byteOffset).getInt16(0, true);

beforeEach(() => {
  TestStream.reset();
  jest.spyOn(console, 'info').mockImplementation();
  jest.spyOn(console, 'warn').mockImplementation();
});
// The timeout test switches to fake timers, which would leave the tests after it waiting.
afterEach(() => jest.useRealTimers());

test('buffers of any length become frames of 640 bytes, of which the newest 120 wait', async () => {
  const recorder = new VoicePcmRecorder();
  await recorder.start(20, { skipPermissionCheck: true });
  const speech = Array.from({ length: 130 }, (_, frame) => frameOf(frame + 1)).flat();
  // 1500 is no multiple of 320, so frames have to be put together across buffers.
  for (let at = 0; at < speech.length; at += 1500) TestStream.last.hear(speech.slice(at, at + 1500));

  const heard: number[] = [];
  const take = (pcm: Uint8Array) => {
    expect(pcm).toHaveLength(640);
    heard.push(valueOf(pcm));
  };
  recorder.setFrameHandler(take);
  // Of 130 frames the oldest ten were dropped, so the values run from 11 to 130.
  expect(heard).toEqual(Array.from({ length: 120 }, (_, frame) => frame + 11));
  TestStream.last.hear(frameOf(131));
  recorder.setFrameHandler();
  TestStream.last.hear(frameOf(132));
  expect(heard.slice(120)).toEqual([131]);
  recorder.setFrameHandler(take);
  // Frame 132 came while no handler was set, and waited for this one.
  expect(heard.slice(120)).toEqual([131, 132]);
  await recorder.stop();
});

test('another rate is brought to 16 kHz, and a frame that cannot be is still seen in the wave', async () => {
  const recorder = new VoicePcmRecorder();
  await recorder.start(20, { skipPermissionCheck: true });
  const frames: Uint8Array[] = [];
  const levels: number[] = [];
  recorder.setFrameHandler((pcm) => frames.push(pcm));
  recorder.setLevelHandler((level) => levels.push(level));

  // 882 samples at 44.1 kHz and 960 at 48 kHz both last 20 ms, so both give 320 samples.
  TestStream.last.hear(frameOf(3000, 882), 44_100);
  TestStream.last.hear(frameOf(3000, 960), 48_000);
  expect(frames.map((pcm) => [pcm.length, valueOf(pcm)])).toEqual([
    [640, 3000],
    [640, 3000],
  ]);
  // A rate of 0 cannot be converted, but the level is handed out before that step: 16384 / 32768 =
  // 0.5.
  TestStream.last.hear([16384], 0);
  expect(frames).toHaveLength(2);
  expect(levels.at(-1)).toBeCloseTo(0.5);
  await recorder.stop();
});

test('a start past its limit fails, holds up nobody, and is stopped when it completes after all', async () => {
  jest.useFakeTimers();
  let complete = () => {};
  TestStream.starting = () => new Promise((resolve) => (complete = resolve));
  const late = new VoicePcmRecorder().start(20, { skipPermissionCheck: true });
  // Attached before the clock moves, so that the rejection finds a handler when it comes.
  const refused = expect(late).rejects.toThrow('native_recorder_start_timeout');
  await jest.advanceTimersByTimeAsync(10_000);
  await refused;
  complete();
  await jest.advanceTimersByTimeAsync(0);
  expect(TestStream.last.running).toBe(false);

  const hanging = new VoicePcmRecorder().start(20, { skipPermissionCheck: true }).catch(() => undefined);
  // Lets the start get as far as the stream, so that complete now belongs to this one.
  await jest.advanceTimersByTimeAsync(1);
  const completeHanging = complete;
  TestStream.starting = async () => {};
  const next = new VoicePcmRecorder().start(20, { skipPermissionCheck: true });
  await jest.advanceTimersByTimeAsync(9_000);
  expect(TestStream.opened).toHaveLength(2); // The next one waits for its turn.
  // This takes the hanging start past its ten seconds, which frees the turn.
  await jest.advanceTimersByTimeAsync(1_000);
  await Promise.all([hanging, next]);
  // By now a newer start has the microphone, so this late completion must not stop it.
  completeHanging();
  await jest.advanceTimersByTimeAsync(0);
  expect(TestStream.opened.map(({ running }) => running)).toEqual([false, false, true]);
  // The third recorder was not kept in a variable, so its capture is ended here.
  await resetNativeRecorder();
});

test('the late stop of an old recorder does not silence the new one', async () => {
  const old = new VoicePcmRecorder();
  await old.start(20, { skipPermissionCheck: true });
  const next = new VoicePcmRecorder();
  await next.start(20, { skipPermissionCheck: true });
  await old.stop();
  // The stop of the first capture came from the second start; old.stop() added none.
  expect(TestStream.calls).toEqual(['start 1', 'stop 1', 'start 2']);
  expect(TestStream.last.running).toBe(true);
  await next.stop();
  expect(TestStream.last.running).toBe(false);
});
