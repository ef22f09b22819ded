import type { Device } from './Device';

/** The phone reaches the local service and nothing else. Only its web views resolve names under localhost. */
export function isReachable(address: string, inWebView = false) {
  const { protocol, hostname } = new URL(address);
  return protocol === 'http:' && (hostname === 'localhost' || (inWebView && hostname.endsWith('.localhost')));
}

export async function fetchFromPhone(device: Device, address: string, init: RequestInit = {}) {
  const file = address.startsWith('file:') && device.files.get(address);
  if (file) return new Response(new Uint8Array(file));
  // Android names the host alone: the app reads some failures by their words, which an address could hold.
  if (!device.radio.isOn || !isReachable(address)) {
    throw new Error(`Unable to resolve host "${new URL(address).hostname}": No address associated with hostname`);
  }
  return device.whileOn(
    fetch(address, {
      ...init,
      signal: AbortSignal.any([device.off, device.radio.lost, ...(init.signal ? [init.signal] : [])]),
    }),
  );
}
