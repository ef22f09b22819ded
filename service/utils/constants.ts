import type { AppEnv } from '../appEnv';
import { buildSetting } from '../buildSettings';

export { API_ERROR_CODES, COMMON_RESPONSE_CODES } from '../clientHeaders';

/** Key names in the storage of the maker's web pages. The app keeps its older device id under one of them. */
export const STORAGE = {
  TOKEN_KEY: 'token',
  USER_ID_KEY: 'userId',
  REGION_KEY: 'region',
  DEVICE_ID_KEY: 'deviceId',
  ACTIVITY_ID_KEY: 'activityId',
  AD_SOURCE_KEY: 'ad_source',
} as const;

export const VELTA_STORAGE_PRODUCTION = {
  TOKEN_KEY: 'token',
  USER_ID_KEY: 'userId',
  REGION_KEY: 'region',
  AUTH_STORAGE_KEY: 'auth-storage',
} as const;

export const VELTA_STORAGE_NON_PRODUCTION = {
  TOKEN_KEY: 'velta_token',
  USER_ID_KEY: 'velta_userId',
  REGION_KEY: 'velta_region',
  AUTH_STORAGE_KEY: 'velta_auth-storage',
} as const;

export const resolveVeltaStorageKeys = (env: AppEnv) =>
  env === 'staging' || env === 'development' ? VELTA_STORAGE_NON_PRODUCTION : VELTA_STORAGE_PRODUCTION;

export const ALI_CAPTCHA = {
  script: buildSetting('captchaScriptUrl'),
  prefix: buildSetting('captchaPrefix'),
  scene_id: buildSetting('captchaWebSceneId'),
};

export const ALI_CAPTCHA_VELTA = {
  scene_id: buildSetting('captchaSceneId'),
  logo: buildSetting('captchaLogoUrl'),
};

// Builds without an address name a host that does not exist.
const TEST_COLLECTOR = buildSetting('analyticsUrlTest') || 'https://analytics.test.velta.invalid/sa?project=default';
const COLLECTOR = buildSetting('analyticsUrl') || 'https://analytics.velta.invalid/sa?project=production';

export const SensorsConfig: { script: string; serverUrl: Record<AppEnv, string> } = {
  script: buildSetting('analyticsScriptUrl'),
  serverUrl: { development: TEST_COLLECTOR, staging: TEST_COLLECTOR, production: COLLECTOR },
};
