import type { Play } from '../../device/libraries';
import { fetchFromPhone } from '../../device/network';

interface Body {
  string?: string;
  base64?: string;
}

/** What stands behind `XMLHttpRequest`. */
const play: Play = (device) => {
  const { tell } = device;
  const open = new Map<number, AbortController>();

  async function read(id: number, reply: Response, inPieces: boolean) {
    tell('didReceiveNetworkResponse', [id, reply.status, Object.fromEntries(reply.headers), reply.url]);
    if (!inPieces || !reply.body) return tell('didReceiveNetworkData', [id, await reply.text()]);
    const reader = reply.body.pipeThrough(new TextDecoderStream()).getReader();
    for (let piece = await reader.read(); !piece.done; piece = await reader.read()) {
      tell('didReceiveNetworkIncrementalData', [id, piece.value, 0, -1]);
    }
  }

  function sendRequest(
    method: string,
    address: string,
    id: number,
    headers: [string, string][],
    { string, base64 }: Body,
    _responseType: string,
    inPieces: boolean,
  ) {
    const call = new AbortController();
    open.set(id, call);
    const body = base64 ? Buffer.from(base64, 'base64') : string;
    const end = (error: string | null) => open.delete(id) && tell('didCompleteNetworkResponse', [id, error, false]);
    fetchFromPhone(device, address, { method, headers: Object.fromEntries(headers), body, signal: call.signal })
      .then((reply) => read(id, reply, inPieces))
      .then(
        () => end(null),
        (error: Error) => end(error.message),
      );
  }

  function abortRequest(id: number) {
    open.get(id)?.abort();
    open.delete(id);
  }

  return { modules: { Networking: { sendRequest, abortRequest } } };
};

export default play;
