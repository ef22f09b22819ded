import { getAppEnv } from '@/service/appEnv';
import { AccountApi } from '@/service/api/AccountApi';
import { createApiRequest } from '@/service/request';
import { getAuthCredentials } from '@/session/credentials';
import { log2sentry } from '@/session/diagnostics';

import type { AppLocale } from './appLocale';
import { setLanguageReport } from './localeStore';

let accountApi: AccountApi | undefined;

/** One client for the whole app. None of its failures shows a toast. */
export const getAccountApi = () =>
  (accountApi ??= new AccountApi(getAppEnv(), createApiRequest({ skipErrorToast: true }), true));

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
