import { BIND_FLOW_ID_QUERY_KEY, QUINTARA_OAUTH_ACCOUNT_TYPE_QUERY_KEY } from '@/analytics/flowIds';
import type { AppLocale } from '@/i18n/appLocale';
import { isProductionApp } from '@/service/appEnv';
import { buildSetting } from '@/service/buildSettings';

import { useQuintaraBindStore } from './bindStore';

/** The scheme of the brokerage's own trading app. */
export const QUINTARA_APP_SCHEME = 'quintara';

const addressSetting = (name: 'quintaraUrl' | 'quintaraUrlTest' | 'quintaraSsoUrl') =>
  buildSetting(name).trim().replace(/\/$/, '');

const websiteBaseUrl = () =>
  isProductionApp()
    ? addressSetting('quintaraUrl') || 'https://www.quintara.invalid'
    : addressSetting('quintaraUrlTest') || 'https://www.test.quintara.invalid';

export const getQuintaraSsoBaseUrl = () => (!isProductionApp() && addressSetting('quintaraSsoUrl')) || websiteBaseUrl();

/** English pages stand at the root of the website, the others under their locale. */
const localeFolder = (locale?: AppLocale) => (locale && locale !== 'en' ? `/${locale}` : '');

export function buildQuintaraOAuthAuthorizeUrl(token: string, locale?: AppLocale, bindFlowId?: string): string {
  const query = new URLSearchParams({ auth_request_token: token });
  if (bindFlowId) query.set(BIND_FLOW_ID_QUERY_KEY, bindFlowId);
  // Whoever has a paper account already comes for the live one.
  if (useQuintaraBindStore.getState().paperEnabled) query.set(QUINTARA_OAUTH_ACCOUNT_TYPE_QUERY_KEY, 'live');
  return `${websiteBaseUrl()}${localeFolder(locale)}/oauth/velta?${query}`;
}

interface SsoHandOff {
  target: string;
  locale?: AppLocale;
  returnUrl: string;
  extra?: Record<string, string>;
}

export function buildQuintaraSsoUrl({ target, locale, returnUrl, extra = {} }: SsoHandOff): string {
  const query = new URLSearchParams({ target, from: 'velta-native', redirectUrl: returnUrl });
  for (const [key, value] of Object.entries(extra)) if (value) query.set(key, value);
  return `${getQuintaraSsoBaseUrl()}${localeFolder(locale)}/sso/handoff?${query}`;
}

/** The title is one blank, which the trading app expects unencoded. */
export const buildQuintaraAppWebviewDeepLink = (address: string) =>
  `${QUINTARA_APP_SCHEME}://client/deeplink?target=webview&forceLogin=1&title= &url=${encodeURIComponent(address)}`;
