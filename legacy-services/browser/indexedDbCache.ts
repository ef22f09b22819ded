import { readBlocks } from '@/chat/engine/blockReader';
import {
  type ChatPersistRecord,
  type ChatPersistSnapshot,
  normalizeBlocksForPersist,
  readIds,
} from '@/chat/engine/messageCache';
import { isRecord } from '@/service/utils/unknownValues';

export interface IndexedDbPersistOptions {
  /** Asked anew by every operation; empty while nobody is signed in. */
  getUserId: () => string | null | undefined;
  dbNamePrefix: string;
  schemaVersion: number;
  /** A record of another version is ignored. */
  dataVersion: number;
  debounceMs?: number;
}

const STORE = 'messages';

/** The user whose database is in use. There is no opening once its connection has been closed. */
interface Binding {
  userId: string;
  opening?: Promise<IDBDatabase>;
}

function databases(): IDBFactory | undefined {
  try {
    return typeof window === 'undefined' ? undefined : globalThis.indexedDB;
  } catch {
    return undefined; // Some browsers refuse even the look in a private window.
  }
}

const openDatabase = (factory: IDBFactory, name: string, version: number, onClosed: () => void) =>
  new Promise<IDBDatabase>((resolve, reject) => {
    const opening = factory.open(name, version);
    opening.onupgradeneeded = () => {
      const database = opening.result;
      if (!database.objectStoreNames.contains(STORE)) database.createObjectStore(STORE, { keyPath: 'chatId' });
    };
    opening.onsuccess = () => {
      const database = opening.result;
      // An open connection would hold up the deletion of its database, and every later opening behind it.
      database.onversionchange = database.onclose = () => {
        database.close();
        onClosed();
      };
      resolve(database);
    };
    opening.onerror = opening.onblocked = reject;
  });

/** Keeps each user's recent chats in a database of their own. No operation fails because the database does. */
export function createIndexedDbPersistAdapter(options: IndexedDbPersistOptions) {
  const { getUserId, dbNamePrefix, schemaVersion, dataVersion, debounceMs = 450 } = options;
  const timers = new Map<string, ReturnType<typeof setTimeout>>();
  let binding: Binding | undefined;

  const dbName = (userId: string) => `${dbNamePrefix}-s${schemaVersion}-${userId.replace(/[^A-Za-z0-9_-]/g, '_')}`;

  const isRecordValid = (value: unknown, userId: string): value is ChatPersistRecord =>
    isRecord(value) &&
    value.userId === userId &&
    value.dataVersion === dataVersion &&
    typeof value.chatId === 'string' &&
    Array.isArray(value.messages) &&
    value.messages.every(isRecord);

  /** Nothing when another user has been bound while the database opened. */
  async function openDb(userId: string): Promise<IDBDatabase | undefined> {
    const factory = databases();
    if (!factory) return undefined;
    if (binding?.userId !== userId) binding = { userId };
    const own = binding;
    own.opening ??= openDatabase(factory, dbName(userId), schemaVersion, () => (own.opening = undefined));
    try {
      const database = await own.opening;
      return binding && binding.userId !== userId ? undefined : database;
    } catch {
      if (binding === own) binding = undefined;
      return undefined;
    }
  }

  /** The result of the request that `work` gives; without one, the end of the transaction. Null after any failure. */
  async function runTransaction(
    userId: string,
    mode: IDBTransactionMode,
    work: (store: IDBObjectStore) => IDBRequest | void,
  ): Promise<unknown> {
    const database = await openDb(userId);
    if (!database) return null;
    return new Promise((resolve) => {
      const transaction = database.transaction(STORE, mode);
      const request = work(transaction.objectStore(STORE));
      if (request) request.onsuccess = () => resolve(request.result ?? null);
      transaction.oncomplete = transaction.onabort = () => resolve(null);
    }).catch(() => null);
  }

  function writeNow(chatId: string, snapshot: ChatPersistSnapshot) {
    const userId = getUserId();
    const messages = normalizeBlocksForPersist(snapshot.messages);
    if (!chatId || !userId || messages.length === 0) return;
    const { contextBlockIds } = snapshot;
    const record: ChatPersistRecord = { chatId, userId, dataVersion, messages, contextBlockIds, updatedAt: Date.now() };
    void runTransaction(userId, 'readwrite', (store) => store.put(record));
  }

  function cancelScheduledWrite(chatId: string) {
    clearTimeout(timers.get(chatId.trim()));
    timers.delete(chatId.trim());
  }

  return {
    async read(chatId: string): Promise<ChatPersistSnapshot | null> {
      const id = chatId.trim();
      const userId = getUserId();
      if (!id || !userId) return null;
      const record = await runTransaction(userId, 'readonly', (store) => store.get(id));
      if (getUserId() !== userId || !isRecordValid(record, userId) || record.messages.length === 0) return null;
      return { messages: readBlocks(record.messages), contextBlockIds: readIds(record.contextBlockIds) };
    },

    scheduleWrite(chatId: string, snapshot: ChatPersistSnapshot) {
      const id = chatId.trim();
      const userId = getUserId();
      if (!id || !userId) return;
      cancelScheduledWrite(id);
      const timer = setTimeout(() => {
        timers.delete(id);
        if (getUserId() === userId) writeNow(id, snapshot);
      }, debounceMs);
      timers.set(id, timer);
    },

    cancelScheduledWrite,

    flushWrite(chatId: string, snapshot: ChatPersistSnapshot) {
      cancelScheduledWrite(chatId);
      writeNow(chatId.trim(), snapshot);
    },

    async rename(oldChatId: string, newChatId: string): Promise<void> {
      const oldId = oldChatId.trim();
      const newId = newChatId.trim();
      const userId = getUserId();
      if (!oldId || !newId || oldId === newId || !userId) return;
      await runTransaction(userId, 'readwrite', (store) => {
        const reading = store.get(oldId);
        reading.onsuccess = () => {
          const record: unknown = reading.result;
          if (isRecordValid(record, userId)) store.put({ ...record, chatId: newId, updatedAt: Date.now() });
        };
        // Left alone, a failed read would take the deletion down with it.
        reading.onerror = (event) => event.preventDefault();
        store.delete(oldId);
      });
    },

    remove(chatId: string) {
      const id = chatId.trim();
      const userId = getUserId();
      cancelScheduledWrite(id);
      if (id && userId) void runTransaction(userId, 'readwrite', (store) => store.delete(id));
    },

    invalidateBinding() {
      binding = undefined;
    },

    /** After a sign-out that is still the user whose database was open. */
    async clearForCurrentUser(): Promise<void> {
      const userId = binding?.userId ?? getUserId();
      const factory = databases();
      binding = undefined;
      if (!userId || !factory) return;
      await new Promise((resolve) => {
        const deletion = factory.deleteDatabase(dbName(userId));
        deletion.onsuccess = deletion.onerror = deletion.onblocked = resolve;
      }).catch(() => undefined);
    },
  };
}
