import { emptyClass, SharedObject } from '../../device/expoObjects';
import type { Play } from '../../device/libraries';

const SAMPLE_RATE = 16_000;

/** A microphone that hums. */
const play: Play = ({ js, every, permissions }) => {
  const hum = () => js.Int16Array.from({ length: SAMPLE_RATE / 10 }, (_: never, at: number) => 4000 * Math.sin(at / 5));

  class AudioStream extends SharedObject {
    #timer?: number;
    async start() {
      this.#timer = every(100, () =>
        this.emit('audioStreamBuffer', { data: hum().buffer, channels: 1, sampleRate: SAMPLE_RATE }),
      );
    }
    stop() {
      clearInterval(this.#timer);
    }
  }

  return {
    expoModules: {
      ExpoAudio: {
        requestRecordingPermissionsAsync: permissions.microphone.ask,
        getRecordingPermissionsAsync: permissions.microphone.read,
        AudioStream,
        AudioPlayer: emptyClass(),
        AudioRecorder: emptyClass(),
        AudioPlaylist: emptyClass(),
      },
    },
  };
};

export default play;
