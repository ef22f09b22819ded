import { useAuthStore } from '@/session/authStore';

import { CommonApi } from './api/CommonApi';
import { getAppEnv } from './appEnv';
import { createApiRequest } from './request';
import type { ApiEnvelope, SettingEntry } from './requestTypes';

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

/** All settings that the service keeps for the signed-in user. */
export async function getAppConfigByUid(api = commonApi): Promise<SettingEntry[]> {
  const reply = await api.getAppConfigByUid(getActiveUserIdOrThrow());
  if (!succeeded(reply)) throw new Error(reply.message || 'get app config failed');
  return readSettings(reply.data);
}

export const findSetting = (settings: readonly SettingEntry[], key: string): string | null =>
  settings.find((entry) => entry.key === key)?.value ?? null;

export const getUserSettingValue = async (key: string) => findSetting(await getAppConfigByUid(), key);

export async function setUserSetting(userId: string, key: string, value: string, api = commonApi): Promise<void> {
  const reply = await api.setAppConfigByUid(userId, { key, value });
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
