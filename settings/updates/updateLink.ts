import { appTranslator } from '@/i18n/translator';
import { canOpenLink, openLink } from '@/platform/links';
import { buildSetting } from '@/service/buildSettings';
import { showGlobalToast } from '@/service/toast/globalToast';

export type AppUpdateChannel = 'apk' | 'google_play' | 'app_store';

export const NATIVE_UPDATE_URLS: Record<AppUpdateChannel, string> = {
  apk: buildSetting('apkUrl'),
  google_play: buildSetting('googlePlayUrl'),
  app_store: buildSetting('appStoreUrl'),
};

/** How this build was installed; one that does not say is a downloaded package. */
export function getAppUpdateChannel(): AppUpdateChannel {
  const channel = (buildSetting('installChannel') || 'apk').trim();
  return channel === 'apk' || channel === 'app_store' ? channel : 'google_play';
}

export const getNativeUpdateUrl = () => NATIVE_UPDATE_URLS[getAppUpdateChannel()] || undefined;

/** True when the link was opened and the sheet may close, which that of a forced update never may. */
export async function openAppUpdateUrl(force: boolean): Promise<boolean> {
  const url = getNativeUpdateUrl();
  if (!url) {
    showGlobalToast(appTranslator.t('profile:velta_settings_app_update_url_missing'));
    return false;
  }
  try {
    if (await canOpenLink(url)) {
      await openLink(url);
      return !force;
    }
  } catch (error) {
    console.warn('[app-version] open url failed', url, error);
  }
  showGlobalToast(appTranslator.t('profile:velta_settings_app_update_open_failed'));
  return false;
}
