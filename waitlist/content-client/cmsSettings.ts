/*
 * Holds the content service's address and activity token for each environment, read from the build
 * settings once, when the module loads. Development and staging share the test values.
 */
import type { AppEnv } from '@/service/appEnv';
import { buildSetting } from '@/service/buildSettings';

const byEnv = (test: string, production: string): Record<AppEnv, string> => ({
  development: test,
  staging: test,
  production,
});

export const CMS_BASE_URL = byEnv(
  buildSetting('cmsUrlTest') || 'https://cms.test.velta.invalid',
  buildSetting('cmsUrl') || 'https://cms.velta.invalid',
);
/**
 * Tokens have no fallback, unlike the addresses; `getCmsActivityToken` throws for an empty one.
 */
export const CMS_ACTIVITY_TOKEN = byEnv(buildSetting('cmsActivityTokenTest'), buildSetting('cmsActivityToken'));

export const getCmsBaseUrl = (env: AppEnv): string | undefined => CMS_BASE_URL[env];

export function getCmsActivityToken(env: AppEnv): string {
  const token = CMS_ACTIVITY_TOKEN[env];
  if (!token) throw new Error(`@purnex/cms: CMS_ACTIVITY_TOKEN for env "${env}" is not configured`);
  return token;
}
