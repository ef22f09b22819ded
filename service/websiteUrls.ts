import { isProductionApp } from './appEnv';
import { buildSetting } from './buildSettings';

export const getVeltaWebsiteBaseUrl = () =>
  isProductionApp()
    ? buildSetting('websiteUrl') || 'https://www.velta.invalid'
    : buildSetting('websiteUrlTest') || 'https://www.test.velta.invalid';

/** English pages stand at the root of the website, the others under their locale. */
export function buildVeltaWebsiteUrl(path: string, locale?: string | null) {
  const folder = locale && locale !== 'en' ? `/${locale}` : '';
  return `${getVeltaWebsiteBaseUrl()}${folder}${path.startsWith('/') ? '' : '/'}${path}`;
}

export const getPrivacyPolicyUrl = (locale?: string | null) => buildVeltaWebsiteUrl('/policy/privacy', locale);
export const getTermsOfServiceUrl = (locale?: string | null) => buildVeltaWebsiteUrl('/policy/terms', locale);

/** Tells the website that the app shows the page. */
export function withAppWebViewQuery(address: string) {
  const url = new URL(address);
  url.searchParams.set('from', 'app');
  return url.toString();
}

/** The web page to which a Google sign-in in the browser returns. */
export const getGoogleWebOAuthRedirectUri = () => `${getVeltaWebsiteBaseUrl()}/oauth/google`;
