import type { Device } from './Device';

/** The phone reaches the local service and nothing else. */
export function isReachable(address: string) {
  const { protocol, hostname } = new URL(address);
  return protocol === 'http:' && /(^|\.)localhost$/.test(hostname);
}

export async function fetchFromPhone(device: Device, address: string, init: RequestInit = {}) {
  const file = address.startsWith('file:') && device.files.get(address);
  if (file) return new Response(new Uint8Array(file));
  // The object storage has https addresses only, and the local service speaks plain http.
  const plain = address.replace(/^https:/, 'http:');
  if (!isReachable(plain)) throw new Error(`Unable to resolve the host of ${address}`);
  const url = Object.assign(new URL(plain), { hostname: 'localhost' });
  return device.whileOn(fetch(url, { ...init, signal: AbortSignal.any([device.off, init.signal ?? device.off]) }));
}
