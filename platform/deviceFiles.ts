import { fetchBytes } from './fetchBytes';

export interface DeviceFilesFacility {
  /** The whole file. Rejects when it cannot be read. */
  readBytes(address: string): Promise<Uint8Array<ArrayBuffer>>;
}

// Loaded at first use, so that the rules around files also load in plain Node.
const fileSystem = () => require('expo-file-system') as typeof import('expo-file-system');

export const deviceFiles: DeviceFilesFacility = {
  // `fetch` reads no content addresses.
  readBytes: async (address) =>
    address.startsWith('content:') ? new (fileSystem().File)(address).bytes() : fetchBytes(address),
};
