import { useIsFocused } from 'expo-router';
import useSWR from 'swr';

import { getNativeAppVersion } from '@/service/clientHeaders';
import { commonVersionApi } from '@/service/userSettings';
import { isRecord, replyCode } from '@/service/utils/unknownValues';

import { decideAppVersionUpdate, type LatestAppVersion } from './appVersion';

export const APP_VERSION_CACHE_KEY = '/configuration/api/versions/latest';

const CACHE_OPTIONS = { revalidateOnFocus: false, shouldRetryOnError: false, dedupingInterval: 60_000 };

const textOrNothing = (value: unknown) => (typeof value === 'string' ? value : undefined);

let isAnswered = false;

/** Whether the last request was answered: what is known after a failure or a refusal may be old. */
export const isLatestAppVersionKnown = () => isAnswered;

/** Null when the service refuses or has no record; rejects when it cannot be reached. */
export async function fetchLatestAppVersion(): Promise<LatestAppVersion | null> {
  let code: number | undefined;
  try {
    const reply = await commonVersionApi.getLatestAppVersion();
    code = replyCode(reply?.code);
    if ((code !== 200 && code !== 0) || !isRecord(reply.data)) return null;
    const { newVersion, minVersion, hasUpdate, description } = reply.data;
    return {
      newVersion: textOrNothing(newVersion),
      minVersion: textOrNothing(minVersion),
      hasUpdate,
      description: textOrNothing(description),
    };
  } finally {
    isAnswered = code === 200 || code === 0;
  }
}

/** All screens share one record. One without the focus asks nothing and sees none. */
export function useAppVersion() {
  const key = useIsFocused() ? APP_VERSION_CACHE_KEY : null;
  const { data: latest = null, isValidating, mutate } = useSWR(key, fetchLatestAppVersion, CACHE_OPTIONS);
  const { hasUpdate, force } = decideAppVersionUpdate(getNativeAppVersion(), latest);
  return {
    latest,
    hasAboutBadge: hasUpdate,
    force,
    isValidating,
    /** Always asks. After a failed request the earlier record stays in use. */
    reload: async () => (await mutate()) ?? null,
  };
}
