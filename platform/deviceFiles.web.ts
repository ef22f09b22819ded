import type { DeviceFilesFacility } from './deviceFiles';
import { fetchBytes } from './fetchBytes';
import { localAddress } from './localAddress';

/** The cache directory lives in memory. */
const CACHE = 'file:///cache/';
const cached = new Map<string, Blob>();

async function read(address: string): Promise<Blob> {
  const file = cached.get(address);
  if (file) return file;
  const reply = await fetch(address);
  if (!reply.ok) throw new Error(`the file answers with status ${reply.status}`);
  return reply.blob();
}

export const deviceFiles: DeviceFilesFacility = {
  readBytes: fetchBytes,
  cacheDirectory: () => CACHE,
  sizeOf: async (address) => (await read(address).catch(() => undefined))?.size,
  copy: async (from, to) => void cached.set(to, await read(from)),
  remove: async (address) => void cached.delete(address),
  removeCached(address) {
    for (const file of [...cached.keys()].filter((key) => address.test(key))) cached.delete(file);
  },
  async upload({ url, file, contentType, onProgress }) {
    const body = await read(file);
    // `fetch` does not tell how much has been sent.
    return new Promise((resolve, reject) => {
      const request = new XMLHttpRequest();
      request.upload.onprogress = ({ loaded, total }) => onProgress(loaded, total);
      request.onload = () => resolve({ status: request.status, body: request.responseText });
      request.onabort = () => resolve(undefined);
      request.onerror = () => reject(new Error('Network request failed'));
      request.open('PUT', localAddress(url));
      request.setRequestHeader('Content-Type', contentType);
      request.send(body);
    });
  },
  async download(url, directory, name) {
    const reply = await fetch(localAddress(url));
    if (!reply.ok) return { status: reply.status };
    const file = directory + encodeURIComponent(name);
    cached.set(file, await reply.blob());
    return { status: reply.status, file };
  },
  contentAddress: async (address) => URL.createObjectURL(await read(address)),
};
