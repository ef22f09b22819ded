import type { AudioStreamBuffer } from 'expo-audio';
import type { Rationale } from 'react-native';

export interface MicrophoneSound {
  /** Signed 16-bit little-endian samples of one channel. */
  pcm: Uint8Array;
  /** What the device really delivers, whatever was asked. */
  sampleRate: number;
}

export interface MicrophoneFacility {
  isAvailable(): boolean;
  /** Asks the person if need be. "granted" means that the microphone may be used. */
  requestPermission(): Promise<string>;
  /** Whether the system would ask once more after a refusal; undefined where nobody can tell. */
  wouldAskAgain(): Promise<boolean | undefined>;
  hasSystemPermission(): Promise<boolean>;
  /** Shows the explanation first when the system finds that one is due. */
  requestSystemPermission(explanation?: Rationale): Promise<string>;
  /** Resolves with a function that ends the recording. */
  record(sampleRate: number, onSound: (sound: MicrophoneSound) => void): Promise<() => Promise<void>>;
}

// Loaded at first use: a build can lack the native module, and plain Node lacks both.
function audioModule() {
  try {
    return (require('expo-audio') as typeof import('expo-audio')).AudioModule;
  } catch {
    return undefined;
  }
}
const permissions = () => (require('react-native') as typeof import('react-native')).PermissionsAndroid;

function firstChannel({ data, channels }: AudioStreamBuffer): Uint8Array {
  if (channels <= 1) return new Uint8Array(data);
  const samples = new Int16Array(data);
  return new Uint8Array(samples.filter((_, index) => index % channels === 0).buffer);
}

export const microphone: MicrophoneFacility = {
  isAvailable: () => Boolean(audioModule()?.AudioStream),
  requestPermission: async () => (await audioModule()!.requestRecordingPermissionsAsync()).status,
  wouldAskAgain: async () => (await audioModule()!.getRecordingPermissionsAsync()).canAskAgain,
  hasSystemPermission: () => permissions().check(permissions().PERMISSIONS.RECORD_AUDIO),
  requestSystemPermission: (explanation) => permissions().request(permissions().PERMISSIONS.RECORD_AUDIO, explanation),

  record: async (sampleRate, onSound) => {
    const { AudioStream } = audioModule()!;
    const stream = new AudioStream({ sampleRate, channels: 1, encoding: 'int16' });
    const subscription = stream.addListener('audioStreamBuffer', (buffer) =>
      onSound({ pcm: firstChannel(buffer), sampleRate: buffer.sampleRate }),
    );
    try {
      await stream.start();
    } catch (error) {
      subscription.remove();
      throw error;
    }
    return async () => {
      subscription.remove();
      stream.stop();
    };
  },
};
