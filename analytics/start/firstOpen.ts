import AsyncStorage from '@react-native-async-storage/async-storage';

import {
  getCachedInstallAttribution,
  registerInstallAttributionSuperProperties,
} from '@/analytics/delivery/installAttribution';
import { sensorsFlushNative } from '@/analytics/delivery/sensorsClient';
import { trackAppFirstOpen } from '@/analytics/trackers';
import { getOrCreateDeviceId } from '@/service/deviceId';
import { APP_FIRST_OPEN_SENT_KEY } from '@/session/storage/storageKeys';

async function reportFirstOpen() {
  if (await AsyncStorage.getItem(APP_FIRST_OPEN_SENT_KEY)) return;
  const [attribution, device_id] = await Promise.all([getCachedInstallAttribution(), getOrCreateDeviceId()]);
  registerInstallAttributionSuperProperties(attribution);
  trackAppFirstOpen({
    mmp_media_source: attribution?.mediaSource || undefined,
    campaign: attribution?.campaign,
    device_id,
  });
  await AsyncStorage.setItem(APP_FIRST_OPEN_SENT_KEY, '1');
  sensorsFlushNative();
}

let reporting: Promise<void> | undefined;

/** Once for each installation. It does not wait for the attribution, so it mostly goes without. */
export function trackAppFirstOpenOnce(): Promise<void> {
  reporting ??= reportFirstOpen()
    .catch((error: unknown) => console.warn('[sensors] app_first_open failed', error))
    .finally(() => (reporting = undefined));
  return reporting;
}
