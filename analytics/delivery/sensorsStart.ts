import { AppState } from 'react-native';

import { getOrCreateDeviceId } from '@/service/deviceId';

import { SourceBusinessId } from '../funnelSenders';
import { getAnalyticsClient, getSensorsServerUrl, SENSORS_CLIENT, sensorsFlushNative } from './sensorsClient';

async function start() {
  const client = getAnalyticsClient();
  client?.start({
    serverUrl: getSensorsServerUrl(),
    flushIntervalMs: 10_000,
    flushBatchSize: 50,
    getAnonymousId: getOrCreateDeviceId,
  });
  client?.registerSuperProperties({
    src_bs_id: SourceBusinessId.Velta,
    platform: 'android',
    isH5: false,
    client: SENSORS_CLIENT,
    af_sub3: await getOrCreateDeviceId(),
  });
  // Whoever leaves the app may not come back: what waits goes out now.
  AppState.addEventListener('change', (state) => {
    if (state === 'background' || state === 'inactive') sensorsFlushNative();
  });
}

let started: Promise<void> | undefined;

/** Starts the analytics client once; a start that failed may be tried again. */
export function initSensorsNative(): Promise<void> {
  started ??= start().catch((error: unknown) => {
    started = undefined;
    throw error;
  });
  return started;
}

/** Ties the invite code to whoever has signed in, and gives the code. The analytics profile does not hold it yet. */
export const bindSensorsAfterNativeLogin: (userId: string, inviteCode?: string) => Promise<string> = async (
  _userId,
  inviteCode,
) => inviteCode?.trim() ?? '';
