import { emptyClass, SharedObject } from '../../device/expoObjects';
import type { Play } from '../../device/libraries';
import { fetchFromPhone } from '../../device/network';
import { CACHE } from '../../device/samples';

interface Place {
  uri: string;
}

interface Transfer {
  httpMethod?: string;
  headers?: Record<string, string>;
}

/** Files live in memory; a folder is the beginning of their addresses. */
const play: Play = (device) => {
  const { js, own, files } = device;

  function read(uri: string) {
    const content = files.get(uri);
    if (!content) throw new Error(`There is no file ${uri}`);
    return content;
  }
  const addressIn = ({ uri }: Place, source: string) => (uri.endsWith('/') ? uri + source.split('/').at(-1) : uri);

  class FileSystemFile {
    constructor(public uri: string) {}
    validatePath() {}
    get exists() {
      return files.has(this.uri);
    }
    get size() {
      return files.get(this.uri)?.length ?? 0;
    }
    get modificationTime() {
      return files.timeOf(this.uri);
    }
    get contentUri() {
      return this.uri.replace('file://', 'content://app.velta.mobile');
    }
    create() {
      this.write('');
    }
    write(content: string | Uint8Array) {
      files.set(this.uri, Buffer.from(content));
    }
    delete() {
      files.delete(this.uri);
    }
    copySync(target: Place) {
      files.set(addressIn(target, this.uri), read(this.uri));
    }
    moveSync(target: Place) {
      this.copySync(target);
      this.delete();
      this.uri = addressIn(target, this.uri);
    }
    async copy(target: Place) {
      this.copySync(target);
    }
    async move(target: Place) {
      this.moveSync(target);
    }
    async bytes() {
      return js.Uint8Array.from(read(this.uri));
    }
    async text() {
      return read(this.uri).toString();
    }
    async base64() {
      return read(this.uri).toString('base64');
    }
  }

  class FileSystemDirectory {
    readonly uri: string;
    readonly exists = true;
    constructor(uri: string) {
      this.uri = uri.replace(/\/?$/, '/');
    }
    validatePath() {}
    create() {}
    /** The files at any depth. */
    #files = () => [...files.keys()].filter((uri) => uri.startsWith(this.uri));
    listAsRecords() {
      const names = this.#files().map((uri) => /^[^/]*\/?/.exec(uri.slice(this.uri.length))![0]);
      return own([...new Set(names)].map((name) => ({ uri: this.uri + name, isDirectory: name.endsWith('/') })));
    }
    delete() {
      for (const uri of this.#files()) files.delete(uri);
    }
  }

  class FileSystemUploadTask extends SharedObject {
    readonly #call = new AbortController();
    async start(address: string, { uri }: Place, { httpMethod: method, headers }: Transfer) {
      const body = new Uint8Array(read(uri));
      const reply = await fetchFromPhone(device, address, { method, headers, body, signal: this.#call.signal });
      return own({ status: reply.status, headers: Object.fromEntries(reply.headers), body: await reply.text() });
    }
    cancel() {
      this.#call.abort();
    }
  }

  async function downloadFileAsync(address: string, target: Place, options?: Transfer) {
    const reply = await fetchFromPhone(device, address, { headers: options?.headers });
    if (!reply.ok) throw new Error(`Unable to download a file: response has status: ${reply.status}`);
    const uri = addressIn(target, new URL(address).pathname);
    files.set(uri, Buffer.from(await reply.arrayBuffer()));
    return uri;
  }

  return {
    expoModules: {
      FileSystem: {
        cacheDirectory: CACHE,
        documentDirectory: CACHE.replace('cache', 'files'),
        FileSystemFile,
        FileSystemDirectory,
        FileSystemUploadTask,
        FileSystemDownloadTask: emptyClass(),
        FileSystemWatcher: emptyClass(),
        downloadFileAsync,
      },
    },
  };
};

export default play;
