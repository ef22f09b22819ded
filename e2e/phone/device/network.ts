import type { Device } from './Device';

/** The phone reaches the local service and nothing else. */
export function isReachable(address: string) {
  const { protocol, hostname } = new URL(address);
  return protocol === 'http:' && /(^|\.)localhost$/.test(hostname);
}

export async function fetchFromPhone(device: Device, address: string, init: RequestInit = {}) {
  const file = address.startsWith('file:') && device.files.get(address);
  if (file) return new Response(new Uint8Array(file));
  if (!isReachable(address)) throw new Error(`Unable to resolve the host of ${address}`);
  const url = Object.assign(new URL(address), { hostname: 'localhost' });
  return device.whileOn(fetch(url, { ...init, signal: AbortSignal.any([device.off, init.signal ?? device.off]) }));
}
