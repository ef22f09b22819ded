/*
 * Requests the prompts with language and user id as headers: a missing id is sent as `'0'`, and
 * the caller's headers, spread last, win.
 */
import { BaseApi } from './BaseApi';

export class VeltaConfigApi extends BaseApi {
  /** The prompts that the composer suggests. */
  getInputPrompts(
    language = 'en',
    userId?: string | number | null,
    { headers }: { headers?: Record<string, string> } = {},
  ) {
    return this.request({
      method: 'GET',
      url: `${this.baseUrl}/velta-config/api/input-prompts`,
      headers: { language, userId: String(userId || 0), ...headers },
    });
  }
}
