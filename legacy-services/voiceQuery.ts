import { transferReqLanguage } from '@/service/clientHeaders';

export interface VoiceBrowserProxyParams {
  appLocale?: string | null;
  platform?: string;
  region?: string;
  deviceId?: string;
}

export function resolveVoiceWsLanguages(locale?: string | null) {
  const appLocale = locale?.trim() || 'en';
  return { appLocale, apiLanguage: transferReqLanguage(appLocale) };
}

/** A browser cannot give a socket headers: these values travel in the query of the website's proxy. */
export const buildVoiceBrowserProxyQuery = ({ appLocale, platform, region, deviceId }: VoiceBrowserProxyParams) => ({
  language: resolveVoiceWsLanguages(appLocale).apiLanguage,
  platform,
  region,
  deviceId,
});
