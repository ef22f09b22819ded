import { SharedObject } from '../../device/expoObjects';
import type { Play } from '../../device/libraries';
import { fetchFromPhone } from '../../device/network';

const play: Play = (device) => {
  const { js, own, whileOn } = device;

  /** Reads the reply whether anybody asks or not. One that breaks off ends like a whole one, unless it is streamed. */
  class NativeResponse extends SharedObject {
    #reply?: Response;
    #pieces: Uint8Array[] = [];
    #state: 'queued' | 'streamed' | 'over' = 'queued';
    #end = () => {};
    readonly #isOver = new Promise<void>((resolve) => (this.#end = resolve));

    get status() {
      return this.#reply?.status ?? -1;
    }
    get statusText() {
      return this.#reply?.statusText ?? '';
    }
    get _rawHeaders() {
      return own([...(this.#reply?.headers ?? [])]);
    }

    begin(reply: Response) {
      this.#reply = reply;
      void whileOn(this.#read(reply));
    }

    async #read({ body }: Response) {
      let end: [name: string, message?: string] = ['didComplete'];
      try {
        const reader = body?.getReader();
        for (let piece = await reader?.read(); piece?.value; piece = await reader?.read()) {
          if (this.#state === 'queued') this.#pieces.push(piece.value);
          else this.#tell('didReceiveResponseData', js.Uint8Array.from(piece.value));
        }
      } catch (error) {
        end = ['didFailWithError', String(error)];
      }
      if (this.#state === 'streamed') this.#tell(...end);
      this.#state = 'over';
      this.#end();
      this.#tell('readyForJSFinalization');
    }

    #tell(name: string, ...values: unknown[]) {
      device.later(() => this.emit(name, ...values));
    }

    #take() {
      const bytes = Buffer.concat(this.#pieces);
      this.#pieces = [];
      return bytes;
    }

    async startStreaming() {
      const bytes = js.Uint8Array.from(this.#take());
      if (this.#state === 'over') return bytes;
      this.#state = 'streamed';
      this.#tell('didReceiveResponseData', bytes);
      return null;
    }
    async text() {
      await whileOn(this.#isOver);
      return this.#take().toString();
    }
    async arrayBuffer() {
      await whileOn(this.#isOver);
      return js.Uint8Array.from(this.#take()).buffer;
    }
  }

  class NativeRequest {
    readonly #call = new AbortController();
    constructor(private readonly response: NativeResponse) {}

    async start(address: string, init: { method: string; headers: [string, string][] }, body?: Uint8Array) {
      const reply = await fetchFromPhone(device, address, {
        method: init.method,
        headers: Object.fromEntries(init.headers),
        body: body && Buffer.from(body),
        signal: this.#call.signal,
      });
      this.response.begin(reply);
    }
    cancel() {
      this.#call.abort();
    }
  }

  return { expoModules: { ExpoFetchModule: { NativeResponse, NativeRequest } } };
};

export default play;
