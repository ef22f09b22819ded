import type { AppLocale } from '@/i18n/appLocale';

import { BaseApi } from './BaseApi';
import { pathSegment } from './pathSegment';

/** The signed-in account: how it signs in, and which language it reads. */
export class AccountApi extends BaseApi {
  async getAccountIdentities(userId: string | number) {
    const url = `${this.baseUrl}/account/api/users/accounts/${pathSegment(userId)}/identities`;
    return this.request({ method: 'GET', url });
  }

  /** The language itself travels as the header of this call. */
  updateAccountLanguage(locale: AppLocale) {
    return this.request({ method: 'PUT', url: `${this.baseUrl}/account/api/users/accounts/language`, locale });
  }
}
