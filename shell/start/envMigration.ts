import AsyncStorage from '@react-native-async-storage/async-storage';

import { updates } from '@/platform/updates';
import { type AppEnv, getAppEnv } from '@/service/appEnv';
import { embeddedConfig } from '@/service/optionalModule';
import { clearAccountIdentity, clearSecureAuth } from '@/session/storage/secureSession';
import {
  INSTALL_SESSION_KEY,
  PERSISTED_APP_ENV_KEY,
  privacyPolicyAgreeCacheKey,
  userProfileCacheKey,
} from '@/session/storage/storageKeys';
import { getOtaDebugInfo } from '@/settings/otaUpdates';

interface RuntimeEnvMarkers {
  appEnv: AppEnv;
  /** The channel that the running code was built for. */
  otaChannel: string;
}

/** Names the mismatch that was answered last, so that one that stays does not sign the person out at every start. */
const HANDLED_MISMATCH_KEY = '@velta_native/handled_env_mismatch';

/** What one environment stored means nothing in another. */
const ENV_SCOPED_KEYS = [INSTALL_SESSION_KEY, 'quintara_auth_return_to'];
const ENV_SCOPED_PREFIXES = [userProfileCacheKey(''), privacyPolicyAgreeCacheKey('')];

export const readRuntimeEnvMarkers = (): RuntimeEnvMarkers => ({
  appEnv: getAppEnv(),
  otaChannel: getOtaDebugInfo().defaultOtaChannel,
});

export function readEmbeddedAppEnv(): string | null {
  const appEnv: unknown = embeddedConfig()?.extra?.appEnv;
  return typeof appEnv === 'string' && appEnv ? appEnv : null;
}

const serviceChannel = () => updates.channel()?.trim() || null;

export function shouldApplyEnvMigration(
  persistedEnv: string | null,
  markers: RuntimeEnvMarkers,
  configuredEnv: string | null,
): boolean {
  const channel = serviceChannel();
  if (channel && channel !== markers.otaChannel) return true;
  if (persistedEnv && configuredEnv && persistedEnv !== configuredEnv) return true;
  return Boolean(persistedEnv) && persistedEnv !== markers.appEnv && !updates.isEmbeddedLaunch();
}

export function resolvePostMigrationAppEnv(markers: RuntimeEnvMarkers): AppEnv {
  const channel = serviceChannel();
  return channel === 'production' || channel === 'staging' ? channel : markers.appEnv;
}

export const persistAppEnvMarker = (appEnv: AppEnv) => AsyncStorage.setItem(PERSISTED_APP_ENV_KEY, appEnv);

export async function clearEnvScopedLocalData() {
  const keys = await AsyncStorage.getAllKeys();
  const scoped = keys.filter(
    (key) => ENV_SCOPED_KEYS.includes(key) || ENV_SCOPED_PREFIXES.some((prefix) => key.startsWith(prefix)),
  );
  if (scoped.length > 0) await AsyncStorage.multiRemove(scoped);
}

/** Looks for code that fits the channel; true when the app restarts with it. */
export async function tryRecoverFromNativeUpdateServer(): Promise<boolean> {
  const downloadAndRestart = async () => {
    const { isNew, isRollBackToEmbedded } = await updates.download();
    if (!isNew && !isRollBackToEmbedded) return false;
    await updates.restart();
    return true;
  };
  try {
    const { isAvailable, isRollBackToEmbedded } = await updates.check();
    if (isRollBackToEmbedded && (await downloadAndRestart())) return true;
    return isAvailable && (await downloadAndRestart());
  } catch {
    return false;
  }
}

/**
 * An update can move the app to another environment. The old session is worthless there: it is
 * removed, and the app looks for code that fits. True: the app restarts, so do nothing more.
 */
export async function maybeApplyEnvMigration(): Promise<boolean> {
  if (!updates.isEnabled()) {
    await persistAppEnvMarker(getAppEnv());
    return false;
  }
  const markers = readRuntimeEnvMarkers();
  const configuredEnv = readEmbeddedAppEnv();
  const persistedEnv = await AsyncStorage.getItem(PERSISTED_APP_ENV_KEY);
  if (!shouldApplyEnvMigration(persistedEnv, markers, configuredEnv)) {
    await AsyncStorage.removeItem(HANDLED_MISMATCH_KEY);
    await persistAppEnvMarker(markers.appEnv);
    return false;
  }

  const mismatch = JSON.stringify([serviceChannel(), markers.otaChannel, configuredEnv]);
  if ((await AsyncStorage.getItem(HANDLED_MISMATCH_KEY)) !== mismatch) {
    await clearSecureAuth();
    await clearAccountIdentity();
    await clearEnvScopedLocalData();
    await persistAppEnvMarker(resolvePostMigrationAppEnv(markers));
    await AsyncStorage.setItem(HANDLED_MISMATCH_KEY, mismatch);
    if (await tryRecoverFromNativeUpdateServer()) return true;
    if (!updates.isEmbeddedLaunch()) {
      await updates.restart();
      return true;
    }
  }
  await persistAppEnvMarker(markers.appEnv);
  return false;
}
