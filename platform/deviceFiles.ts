import { fetchBytes } from './fetchBytes';
import { localAddress } from './localAddress';

export interface FileUpload {
  url: string;
  /** The address of the file whose bytes are the body. */
  file: string;
  contentType: string;
  /** `total` is not above 0 while it is unknown. */
  onProgress: (sent: number, total: number) => void;
}

export interface DeviceFilesFacility {
  /** The whole file. Rejects when it cannot be read. */
  readBytes(address: string): Promise<Uint8Array<ArrayBuffer>>;
  /** Ends with a slash. Nothing where the device offers none. */
  cacheDirectory(): string | undefined;
  /** Nothing when there is no such file. */
  sizeOf(address: string): Promise<number | undefined>;
  copy(from: string, to: string): Promise<void>;
  /** A file that is missing is no error. */
  remove(address: string): Promise<void>;
  /** Removes the files and folders of the cache directory with such an address. Done when it returns: later ones stay. */
  removeCached(address: RegExp): void;
  /** A PUT, streamed from disk. Resolves with any answer of the server, and with nothing when it was cancelled. */
  upload(upload: FileUpload): Promise<{ status: number; body: string } | undefined>;
  /** Saves what a plain GET answers, under a name that is not yet escaped. Without a success there is no `file`. */
  download(url: string, directory: string, name: string): Promise<{ status: number; file?: string }>;
  /** The address by which another app may read the file. */
  contentAddress(address: string): Promise<string>;
}

// Loaded at first use, so that the rules around files also load in plain Node.
const fileSystem = () => require('expo-file-system') as typeof import('expo-file-system');

interface DocumentCopy {
  copy(from: string, to: string): Promise<unknown>;
}

const documentCopy = () => (require('expo') as typeof import('expo')).requireNativeModule<DocumentCopy>('DocumentCopy');

const fileAt = (address: string) => new (fileSystem().File)(address.startsWith('/') ? `file://${address}` : address);

export const deviceFiles: DeviceFilesFacility = {
  // `fetch` reads no content addresses.
  readBytes: async (address) => (address.startsWith('content:') ? fileAt(address).bytes() : fetchBytes(address)),
  cacheDirectory: () => fileSystem().Paths.cache.uri?.replace(/\/?$/, '/'),
  async sizeOf(address) {
    const file = fileAt(address);
    return file.exists ? file.size : undefined;
  },
  async copy(from, to) {
    await (from.startsWith('content:') ? documentCopy().copy(from, to) : fileAt(from).copy(fileAt(to)));
  },
  async remove(address) {
    const file = fileAt(address);
    if (file.exists) file.delete();
  },
  removeCached(address) {
    const failures: unknown[] = [];
    for (const entry of fileSystem().Paths.cache.list()) {
      if (!address.test(entry.uri)) continue;
      try {
        entry.delete();
      } catch (error) {
        failures.push(error);
      }
    }
    if (failures.length > 0) throw failures[0];
  },
  async upload({ url, file, contentType, onProgress }) {
    const task = fileAt(file).createUploadTask(localAddress(url), {
      httpMethod: 'PUT',
      uploadType: fileSystem().UploadType.BINARY_CONTENT,
      headers: { 'Content-Type': contentType },
      sessionType: 'foreground',
      onProgress: ({ bytesSent, totalBytes }) => onProgress(bytesSent, totalBytes),
    });
    try {
      return await task.uploadAsync();
    } catch (error) {
      if (task.state === 'cancelled') return undefined;
      throw error;
    }
  },
  async download(url, directory, name) {
    const target = fileAt(directory + encodeURIComponent(name));
    try {
      return { status: 200, file: (await fileSystem().File.downloadFileAsync(localAddress(url), target)).uri };
    } catch (error) {
      // Of a lost connection half a file is left.
      if (target.exists) target.delete();
      // The library tells a refusal's status in its message only.
      const [, status] = /status: (\d{3})/.exec(String(error)) ?? [];
      if (status) return { status: Number(status) };
      throw error;
    }
  },
  contentAddress: async (address) => fileAt(address).contentUri,
};
