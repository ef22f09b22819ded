import { getAccountApi } from '@/service/accountApi';
import { getAuthCredentials } from '@/session/credentials';
import { log2sentry } from '@/session/diagnostics/diagnostics';

import type { AppLocale } from './appLocale';
import { setLanguageReport } from './localeStore';

let lastReport: Promise<void> = Promise.resolve();

async function sendLanguage(locale: AppLocale, chosenBy: string | null) {
  const { token, userId } = getAuthCredentials();
  if (!token || !userId || userId !== chosenBy) return;
  try {
    await getAccountApi().updateAccountLanguage(locale);
  } catch (error) {
    log2sentry(error, 'warning', { scene: 'reportAccountLanguage', locale });
  }
}

/** Tells the service which language the signed-in account reads, one choice after the other. Never rejects. */
export function reportAccountLanguage(locale: AppLocale): Promise<void> {
  const { userId } = getAuthCredentials();
  lastReport = lastReport.then(() => sendLanguage(locale, userId));
  return lastReport;
}

setLanguageReport(reportAccountLanguage);
