import { getAccountApi } from '@/service/accountApi';
import { getAuthCredentials } from '@/session/credentials';
import { log2sentry } from '@/session/diagnostics/diagnostics';

import type { AppLocale } from './appLocale';
import { setLanguageReport } from './localeStore';

/** Tells the service which language the signed-in account reads. Never rejects. */
export async function reportAccountLanguage(locale: AppLocale) {
  const { token, userId } = getAuthCredentials();
  if (!token || !userId) return;
  try {
    await getAccountApi().updateAccountLanguage(locale);
  } catch (error) {
    log2sentry(error, 'warning', { scene: 'reportAccountLanguage', locale });
  }
}

setLanguageReport(reportAccountLanguage);
