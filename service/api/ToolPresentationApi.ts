/*
 * Reads two pieces of display configuration, one request each, and returns the replies unchanged.
 */
import type { AppLocale } from '@/i18n/appLocale';

import type { ApiEnvelope } from '../requestTypes';
import { BaseApi } from './BaseApi';
import { withQuery } from './queries';

/** How the steps of an answer are shown. */
export class ToolPresentationApi extends BaseApi {
  /**
   * `mode` goes into the query as `veltaMode`, but `locale` is a field of the call itself, left
   * out when null or empty.
   */
  getConfig(locale?: AppLocale | null, mode: 'pro' | 'standard' = 'pro') {
    return this.request({
      method: 'GET',
      url: withQuery(`${this.baseUrl}/bot/api/config/tool-presentation`, { veltaMode: mode }),
      ...(locale ? { locale } : {}),
    });
  }

  getChatGray(): Promise<ApiEnvelope<{ toolPresentationV2Enabled?: boolean } | null>> {
    return this.request({ method: 'GET', url: `${this.baseUrl}/bot/api/config/chat-gray` });
  }
}
