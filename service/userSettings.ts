import { useAuthStore } from '@/session/authStore';

import { CommonApi } from './api/CommonApi';
import { getAppEnv } from './appEnv';
import { createApiRequest } from './request';
import type { ApiEnvelope, SettingEntry } from './requestTypes';
import { isWithin } from './utils/isWithin';

export const commonApi = new CommonApi(getAppEnv(), createApiRequest(), true);
/** For calls that the person has not asked for: their failures show no toast. */
export const silentCommonApi = new CommonApi(getAppEnv(), createApiRequest({ skipErrorToast: true }), true);
/** The search for a newer version goes on in the background. */
export const commonVersionApi = silentCommonApi;

const succeeded = ({ code }: ApiEnvelope) => code === 200 || code === 201;

/** The readable entries of a settings list. */
export const readSettings = (data: unknown): SettingEntry[] =>
  Array.isArray(data)
    ? data.filter((entry) => typeof entry?.key === 'string' && typeof (entry.value ?? '') === 'string')
    : [];

export function getActiveUserIdOrThrow(): string {
  const { userId } = useAuthStore.getState();
  if (!userId) throw new Error('user not logged in');
  return userId;
}

async function readAll(userId: string, api: CommonApi): Promise<SettingEntry[]> {
  const reply = await api.getAppConfigByUid(userId);
  if (!succeeded(reply)) throw new Error(reply.message || 'get app config failed');
  return readSettings(reply.data);
}

/** Nobody joins a read that has run longer: its connection may be dead. */
const JOINED_WITHIN_MS = 5000;

let running: { userId: string; startedAt: number; settings: Promise<SettingEntry[]> } | undefined;

/** Whoever asks from now on gets an answer of their own: what is under way may tell of before a change. */
export function outdateSettingsRead() {
  running = undefined;
}

/** All settings that the service keeps for the signed-in user. Many want theirs at the start: one read serves them. */
export async function getAppConfigByUid(api = commonApi): Promise<SettingEntry[]> {
  const userId = getActiveUserIdOrThrow();
  if (running?.userId === userId && isWithin(running.startedAt, JOINED_WITHIN_MS)) return running.settings;
  const read = { userId, startedAt: Date.now(), settings: readAll(userId, api) };
  running = read;
  try {
    return await read.settings;
  } finally {
    if (running === read) outdateSettingsRead();
  }
}

export const findSetting = (settings: readonly SettingEntry[], key: string): string | null =>
  settings.find((entry) => entry.key === key)?.value ?? null;

export const getUserSettingValue = async (key: string, api = commonApi) =>
  findSetting(await getAppConfigByUid(api), key);

export async function setUserSetting(userId: string, key: string, value: string, api = commonApi): Promise<void> {
  outdateSettingsRead();
  const reply = await api.setAppConfigByUid(userId, { key, value }).finally(outdateSettingsRead);
  if (!succeeded(reply)) throw new Error(reply.message || 'set user setting failed');
}

/** Writes one setting of the signed-in user. */
export async function setAppConfigByUid(key: string, value: string, api = commonApi): Promise<void> {
  await setUserSetting(getActiveUserIdOrThrow(), key, value, api);
}

/** Never rejects: a setting that is missing or cannot be read gives null. */
export async function getUserSettingByKey(userId: string, key: string): Promise<string | null> {
  try {
    const reply = await commonApi.getUserConfigByKey(userId, key);
    return succeeded(reply) ? (reply.data?.value ?? null) : null;
  } catch (error) {
    const { message } = (error ?? {}) as { message?: unknown };
    if (!(typeof message === 'string' && message.includes('no such key'))) {
      console.warn('[userSettings] getUserSettingByKey failed', key, error);
    }
    return null;
  }
}
