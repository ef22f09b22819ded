import AsyncStorage from '@react-native-async-storage/async-storage';

import { randomBytes } from '@/platform/random';
import { secureStore } from '@/platform/secureStore';
import { SECURE_OPERATION_LIMIT_MS } from '@/session/storage/secureItems';
import { withTimeout } from '@/session/withTimeout';

import { STORAGE } from './utils/constants';

const SECURE_KEY = 'velta_native_device_id';
/** Older installations kept the id here. It is written along, as a second chance to find it again. */
const LEGACY_KEY = `@velta_native/${STORAGE.DEVICE_ID_KEY}`;
const ID_ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789_-';
const ID_LENGTH = 21;

let cachedId: string | null = null;
let temporaryId: string | null = null;
let lastSentId: string | null = null;
let creation: Promise<string> | null = null;

const newId = () => Array.from(randomBytes(ID_LENGTH), (byte) => ID_ALPHABET[byte & 63]).join('');

const warn = (what: string, error: unknown) => console.warn(`[deviceId] ${what}`, error);

/** Every call waits for the id, so a storage that hangs counts as one that fails. */
const inTime = <T>(operation: Promise<T>) => withTimeout(operation, SECURE_OPERATION_LIMIT_MS, 'deviceId');

async function readItem(name: string, read: () => Promise<string | null>) {
  try {
    return { id: (await inTime(read()))?.trim() || null, failed: false };
  } catch (error) {
    warn(`${name} read failed`, error);
    return { id: null, failed: true };
  }
}

async function readStored(): Promise<{ id: string | null; failed: boolean }> {
  if (cachedId) return { id: cachedId, failed: false };
  const secure = await readItem('secure', () => secureStore.getItem(SECURE_KEY));
  if (secure.id) {
    cachedId = secure.id;
    return secure;
  }
  const legacy = await readItem('legacy', () => AsyncStorage.getItem(LEGACY_KEY));
  // Another caller may have created the id meanwhile.
  if (cachedId) return { id: cachedId, failed: false };
  if (!legacy.id) return { id: null, failed: secure.failed || legacy.failed };
  cachedId = legacy.id;
  await inTime(secureStore.setItem(SECURE_KEY, legacy.id)).catch((error: unknown) => warn('copy failed', error));
  return legacy;
}

async function store(id: string): Promise<boolean> {
  try {
    await inTime(secureStore.setItem(SECURE_KEY, id));
    void AsyncStorage.setItem(LEGACY_KEY, id).catch(() => undefined);
    return true;
  } catch (error) {
    warn('secure write failed', error);
  }
  try {
    await inTime(AsyncStorage.setItem(LEGACY_KEY, id));
    return true;
  } catch (error) {
    warn('legacy write failed', error);
    return false;
  }
}

async function create(): Promise<string> {
  const id = newId();
  if (!(await store(id))) return (temporaryId ??= `tmp-${id}`);
  cachedId = id;
  return id;
}

/**
 * The id of this installation, created at the first call. While the storage cannot be read or written,
 * a temporary id stands in, and the next call tries again.
 */
export async function getOrCreateDeviceId(): Promise<string> {
  const { id, failed } = await readStored();
  if (id) lastSentId = id;
  else if (failed) lastSentId = temporaryId ??= `tmp-${newId()}`;
  else {
    // Callers that come first together must end up with one id: a sign-in is bound to it.
    creation ??= create().finally(() => (creation = null));
    lastSentId = await creation;
  }
  return lastSentId;
}

/** The stored id, or null when none can be read. Never creates one. */
export const getAuthoritativeDeviceId = async (): Promise<string | null> => (await readStored()).id;
export const readDeviceId = getAuthoritativeDeviceId;

/** What `getOrCreateDeviceId` gave last, a temporary id included. */
export const getLastSentDeviceId = () => lastSentId;
