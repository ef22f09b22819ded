interface StreamBuffer {
  data: ArrayBuffer;
  sampleRate: number;
  channels: number;
}

/** The phone's microphone, spoken into by the test. A test replaces `expo-audio` by the module below. */
export class TestStream {
  static opened: TestStream[] = [];
  /** What the microphone was told, in order: "start 1", "stop 1". */
  static calls: string[] = [];
  /** Replaced by a test that lets the device hesitate. */
  static starting: () => Promise<void> = async () => {};
  static permission: () => Promise<string> = async () => 'granted';
  static get last() {
    return TestStream.opened.at(-1)!;
  }
  static reset() {
    TestStream.opened = [];
    TestStream.calls = [];
    TestStream.starting = async () => {};
    TestStream.permission = async () => 'granted';
  }

  private readonly number = TestStream.opened.push(this);
  private listener?: (buffer: StreamBuffer) => void;
  running = false;

  addListener(_event: string, listener: (buffer: StreamBuffer) => void) {
    this.listener = listener;
    return { remove: () => (this.listener = undefined) };
  }
  async start() {
    TestStream.calls.push(`start ${this.number}`);
    await TestStream.starting();
    this.running = true;
  }
  stop() {
    TestStream.calls.push(`stop ${this.number}`);
    this.running = false;
  }
  hear(samples: ArrayLike<number>, sampleRate = 16_000) {
    this.listener?.({ data: Int16Array.from(samples).buffer, sampleRate, channels: 1 });
  }
}

export const testAudio = {
  AudioModule: {
    AudioStream: TestStream,
    requestRecordingPermissionsAsync: async () => ({ status: await TestStream.permission() }),
  },
};
