/*
 * Binds an activity client to the address and token of one environment, and hands each call on to
 * it with its arguments and result unchanged.
 */
import type { AppEnv } from '@/service/appEnv';

import { type ActivityApi, type CmsActivityListParams, createCmsClient } from './activityApi';
import type { CmsFetch } from './cmsRequest';
import { getCmsActivityToken, getCmsBaseUrl } from './cmsSettings';

/** The activities of one environment. */
export class ActivityCmsApi {
  private readonly activity: ActivityApi;

  /**
   * Throws when the environment has no token, so a missing build setting shows here and not at the
   * first call.
   */
  constructor(env: AppEnv, fetch?: CmsFetch) {
    this.activity = createCmsClient({ baseUrl: getCmsBaseUrl(env), token: getCmsActivityToken(env), fetch }).activity;
  }

  list(params?: CmsActivityListParams) {
    return this.activity.list(params);
  }

  getByCode(code: string) {
    return this.activity.getByCode(code);
  }

  register(code: string, userId: string) {
    return this.activity.register(code, userId);
  }

  getQueue(code: string, userId: string) {
    return this.activity.getQueue(code, userId);
  }
}
