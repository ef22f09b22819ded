import { AppState } from 'react-native';

import { getOrCreateDeviceId } from '@/service/deviceId';

import { SourceBusinessId } from '../funnelSenders';
import { initAppsFlyerNative } from './attribution';
import { bindDownloadChannelOnFirstLaunch, DEFAULT_DOWNLOAD_CHANNEL, registerLaunchChannel } from './launchChannel';
import { getAnalyticsClient, getSensorsServerUrl, SENSORS_CLIENT, sensorsFlushNative } from './sensorsClient';

async function reportInstall(channel: string) {
  try {
    await getAnalyticsClient()?.trackAppInstall({
      DownloadChannel: channel,
      store: channel,
      download_channel: channel,
    });
    sensorsFlushNative();
  } catch (error) {
    console.warn('[sensors] trackAppInstall failed', error);
  }
}

async function start() {
  const client = getAnalyticsClient();
  client?.start({
    serverUrl: getSensorsServerUrl(),
    logging: false,
    automaticEvents: ['app_start', 'app_end', 'screen_view'],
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
  const [downloadChannel] = await Promise.all([bindDownloadChannelOnFirstLaunch(), registerLaunchChannel()]);
  await reportInstall(downloadChannel ?? DEFAULT_DOWNLOAD_CHANNEL);
  // Whoever leaves the app may not come back: what waits goes out now.
  AppState.addEventListener('change', (state) => {
    if (state === 'background' || state === 'inactive') sensorsFlushNative();
  });
  initAppsFlyerNative().catch((error: unknown) => console.warn('[appsflyer] init failed', error));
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
