import AsyncStorage from '@react-native-async-storage/async-storage';

import { randomUuid } from '@/platform/random';

import { withTimeout } from '../withTimeout';
import { deleteSecureItem, readSecureItem, SECURE_OPERATION_LIMIT_MS, writeSecureItem } from './secureItems';
import { INSTALL_SESSION_KEY } from './storageKeys';

const HAD_AUTH_KEY = 'velta_native_had_auth';
const LAST_USER_ID_KEY = 'velta_native_last_user_id';
const REWRITTEN_KEY = 'velta_native_auth_afiu_v1';
const SIGNING_OUT_KEY = 'velta_native_signing_out';
const BINDING_ITEM = 'velta_native_auth_install_session';

/** "stale": the app's local data was wiped. "unknown": local storage could not tell. */
export type InstallBindingStatus = 'bound' | 'stale' | 'unknown';

const warn = (what: string) => (error: unknown) => console.warn(`[installSession] ${what} failed`, error);

function newInstallSession() {
  try {
    return randomUuid();
  } catch {
    return `${Date.now()}-${Math.random()}`;
  }
}

export async function ensureInstallSession(): Promise<string> {
  const stored = await AsyncStorage.getItem(INSTALL_SESSION_KEY);
  if (stored) return stored;
  const created = newInstallSession();
  await AsyncStorage.setItem(INSTALL_SESSION_KEY, created);
  return created;
}

export const bindAuthInstallSession = (installSession: string) =>
  writeSecureItem(BINDING_ITEM, installSession, 'bindAuthInstallSession');

export const clearBoundAuthInstallSession = () =>
  deleteSecureItem(BINDING_ITEM, 'clearBoundAuthInstallSession', 'clearBoundAuthInstallSession:fallback');

/** Secure items outlive a removal of the app's local data; this tells whether the stored session is still this installation's. */
export async function checkAuthInstallBinding(): Promise<InstallBindingStatus> {
  const bound = await withTimeout(
    readSecureItem(BINDING_ITEM),
    SECURE_OPERATION_LIMIT_MS,
    'loadBoundInstallSession',
  ).catch(() => null);
  const keys = await AsyncStorage.getAllKeys().catch(warn('getAllKeys'));
  if (!keys) return 'unknown';
  if (!keys.some((key) => key !== INSTALL_SESSION_KEY)) return 'stale';
  if (!bound) {
    await ensureInstallSession().then(bindAuthInstallSession).catch(warn('bind'));
    return 'bound';
  }
  const installSession = await ensureInstallSession().catch(warn('ensureInstallSession'));
  if (!installSession) return 'unknown';
  if (bound !== installSession) await bindAuthInstallSession(installSession).catch(warn('rebind'));
  return 'bound';
}

export async function markHadStoredAuth() {
  await AsyncStorage.setItem(HAD_AUTH_KEY, '1').catch(warn('markHadStoredAuth'));
}

/** Null when the marker can't be read. */
export const hadStoredAuth = (): Promise<boolean | null> =>
  AsyncStorage.getItem(HAD_AUTH_KEY).then(
    (value) => value === '1',
    (error) => {
      warn('hadStoredAuth')(error);
      return null;
    },
  );

export async function markLastKnownUserId(userId: string) {
  const id = userId.trim();
  if (id) await AsyncStorage.setItem(LAST_USER_ID_KEY, id).catch(warn('markLastKnownUserId'));
}

export async function loadLastKnownUserId(): Promise<string | null> {
  const id = await AsyncStorage.getItem(LAST_USER_ID_KEY).catch(warn('loadLastKnownUserId'));
  return id?.trim() || null;
}

export async function clearHadStoredAuth() {
  await AsyncStorage.multiRemove([HAD_AUTH_KEY, LAST_USER_ID_KEY, REWRITTEN_KEY]).catch(warn('clearHadStoredAuth'));
}

/** Says who is leaving, until nothing of the stored session is left. */
export const markSigningOut = (userId: string): Promise<void> =>
  AsyncStorage.setItem(SIGNING_OUT_KEY, userId).catch(warn('markSigningOut'));

export const clearSigningOut = (): Promise<void> =>
  AsyncStorage.removeItem(SIGNING_OUT_KEY).catch(warn('clearSigningOut'));

export const isSigningOutUnfinished = (userId: string): Promise<boolean> =>
  AsyncStorage.getItem(SIGNING_OUT_KEY).then(
    (leaving) => leaving === userId,
    () => false,
  );

/** Whether the session items carry the present accessibility: readable after the first unlock, on this device only. */
export const isAuthKeychainMigratedToAFIU = (): Promise<boolean> =>
  AsyncStorage.getItem(REWRITTEN_KEY).then(
    (value) => value === '1',
    () => false,
  );

export async function markAuthKeychainMigratedToAFIU() {
  await AsyncStorage.setItem(REWRITTEN_KEY, '1').catch(warn('markAuthKeychainMigratedToAFIU'));
}

/** While this is true, an unreadable session may still turn up, and the start keeps trying. */
export async function hasPriorLoginEvidence(): Promise<boolean> {
  return (await hadStoredAuth()) !== false || (await loadLastKnownUserId()) !== null;
}
