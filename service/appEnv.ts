import { buildSetting, localServiceOrigin } from './buildSettings';
import { embeddedConfig } from './optionalModule';

export type AppEnv = 'development' | 'staging' | 'production';

const APP_ENVS: readonly AppEnv[] = ['development', 'staging', 'production'];

/** Development and staging share one address. Builds without addresses name hosts that do not exist. */
function addresses(test: string, production: string): Record<AppEnv, string> {
  return { development: test, staging: test, production };
}

export const API_BASE_URL = addresses(
  buildSetting('gatewayUrlTest') || 'https://gateway.test.velta.invalid',
  buildSetting('gatewayUrl') || 'https://gateway.velta.invalid',
);
export const API_BASE_VELTA_URL = addresses(
  buildSetting('apiUrlTest') || 'https://api.test.velta.invalid',
  buildSetting('apiUrl') || 'https://api.velta.invalid',
);
export const API_BASE_URL_VELTA = addresses(
  buildSetting('contentUrlTest') || 'https://content.test.velta.invalid/api',
  buildSetting('contentUrl') || 'https://content.velta.invalid/api',
);
export const FEED_WS_URL = addresses(
  buildSetting('feedSocketUrlTest') || 'wss://feed.test.velta.invalid/api/feed',
  buildSetting('feedSocketUrl') || 'wss://feed.velta.invalid/api/feed',
);

const GATEWAY_INTERNAL_URL = buildSetting('gatewayInternalUrl') || 'http://gateway.internal.invalid';
const CONTENT_INTERNAL_URL = buildSetting('contentInternalUrl') || 'http://content.internal.invalid/api';

export function getAppEnv(): AppEnv {
  const appEnv: unknown = embeddedConfig()?.extra?.appEnv;
  return APP_ENVS.find((env) => env === appEnv) ?? 'production';
}

export const isProductionApp = () => getAppEnv() === 'production';

/** True in a server process, which has no window. */
export const isServerSide = () => typeof window === 'undefined';

/** Base address of the product's service. */
export const getVeltaUrl = (env: AppEnv): string => localServiceOrigin() ?? API_BASE_VELTA_URL[env];

/** Base address of the general gateway. */
export function getApiUrl(env: AppEnv): string {
  const local = localServiceOrigin();
  if (local) return local;
  return env !== 'development' && isServerSide() ? GATEWAY_INTERNAL_URL : API_BASE_URL[env];
}

/** Base address of the content platform. */
export function getApiUrlVelta(env: AppEnv): string {
  return env !== 'development' && isServerSide() ? CONTENT_INTERNAL_URL : API_BASE_URL_VELTA[env];
}
