/*
 * Reads, approves, revokes and switches the account link, one request per method, with replies and
 * rejections passed on untouched.
 */
import { BaseApi } from './BaseApi';
import { withQuery } from './queries';

/** The link to the person's Quintara account. */
export class VeltaAuthApi extends BaseApi {
  getStatus(options: { with_profile?: boolean; reauth?: boolean } = {}) {
    // A flag travels as 1 or not at all, so `reauth: false` gives the same address as no option.
    const query = { with_profile: options.with_profile ? 1 : undefined, reauth: options.reauth ? 1 : undefined };
    return this.request({ method: 'GET', url: withQuery(`${this.baseUrl}/bot/api/velta-auth/status`, query) });
  }

  revoke() {
    return this.request({ method: 'POST', url: `${this.baseUrl}/bot/api/velta-auth/revoke` });
  }

  /** Switches between the live account and the paper account. */
  switchLive(live: boolean) {
    return this.request({ method: 'POST', url: `${this.baseUrl}/bot/api/velta-auth/switch-live`, data: { live } });
  }

  /**
   * `live: false` is sent, while an absent `live` leaves the key out of the body.
   */
  approve(authRequestToken: string, { live }: { live?: boolean } = {}) {
    return this.request({
      method: 'POST',
      url: `${this.baseUrl}/bot/api/velta-auth/approve`,
      data: { auth_request_token: authRequestToken, ...(live === undefined ? {} : { live }) },
    });
  }
}
