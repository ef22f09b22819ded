import { SharedObject } from '../../device/expoObjects';
import type { Play } from '../../device/libraries';
import { fetchFromPhone } from '../../device/network';

const play: Play = (device) => {
  const { js, own, whileOn } = device;
  const replies = new WeakMap<object, Response>();
  const replyOf = (response: object) => replies.get(response)!;

  class NativeResponse extends SharedObject {
    get status() {
      return replyOf(this).status;
    }
    get statusText() {
      return replyOf(this).statusText;
    }
    get _rawHeaders() {
      return own([...replyOf(this).headers]);
    }
    text() {
      return whileOn(replyOf(this).text());
    }
    async arrayBuffer() {
      return js.Uint8Array.from(new Uint8Array(await whileOn(replyOf(this).arrayBuffer()))).buffer;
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
      replies.set(this.response, reply);
    }
    cancel() {
      this.#call.abort();
    }
  }

  return { expoModules: { ExpoFetchModule: { NativeResponse, NativeRequest } } };
};

export default play;
