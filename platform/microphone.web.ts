import type { MicrophoneFacility } from './microphone';

/** Runs beside the page and hands over every block of samples. */
const WORKLET = `
registerProcessor('samples', class extends AudioWorkletProcessor {
  process([[samples]]) {
    if (samples) this.port.postMessage(Int16Array.from(samples, (s) => Math.max(-1, Math.min(1, s)) * 32767));
    return true;
  }
});`;

const openMicrophone = () => navigator.mediaDevices.getUserMedia({ audio: { channelCount: 1 } });
const release = (stream: MediaStream) => stream.getTracks().forEach((track) => track.stop());

async function requestPermission() {
  try {
    release(await openMicrophone());
    return 'granted';
  } catch {
    return 'denied';
  }
}

export const microphone: MicrophoneFacility = {
  // Pages that came over plain http from elsewhere have no media devices.
  isAvailable: () => typeof navigator !== 'undefined' && Boolean(navigator.mediaDevices?.getUserMedia),
  requestPermission,
  wouldAskAgain: async () => undefined,
  // The browser's own question is all there is.
  hasSystemPermission: async () => false,
  requestSystemPermission: async () => 'denied',

  record: async (sampleRate, onSound) => {
    const stream = await openMicrophone();
    // The browser resamples to the rate of the context.
    const context = new AudioContext({ sampleRate });
    const end = async () => {
      release(stream);
      await context.close();
    };
    const worklet = URL.createObjectURL(new Blob([WORKLET], { type: 'text/javascript' }));
    try {
      await context.audioWorklet.addModule(worklet);
      await context.resume();
    } catch (error) {
      await end();
      throw error;
    } finally {
      URL.revokeObjectURL(worklet);
    }
    const samples = new AudioWorkletNode(context, 'samples');
    samples.port.onmessage = ({ data }: MessageEvent<Int16Array<ArrayBuffer>>) =>
      onSound({ pcm: new Uint8Array(data.buffer), sampleRate });
    // Only what leads to the speaker runs; this node stays silent.
    context.createMediaStreamSource(stream).connect(samples).connect(context.destination);
    return end;
  },
};
