/*
 * Reads and writes app and user settings under `/configuration`, and asks under `/masterAccount`
 * whether a region matches. Each method builds an address on `baseUrl`, makes one call and returns
 * the reply as it came, so callers check the code and handle rejections themselves.
 */
import type { ApiEnvelope, SettingEntry } from '../requestTypes';
import { BaseApi } from './BaseApi';
import { pathSegment } from './pathSegment';

/** Settings of the app and of its users, and the newest version of the app. */
export class CommonApi extends BaseApi {
  getAppSettings(version?: string): Promise<ApiEnvelope<SettingEntry[] | null>> {
    // An empty `version` counts as none and leaves the whole query out.
    const query = version ? `?version=${encodeURIComponent(version)}` : '';
    return this.request({ method: 'GET', url: `${this.baseUrl}/configuration/api/settings${query}` });
  }

  /**
   * `async` matters here: `pathSegment` throws on an id such as `..`, and callers then get a
   * rejection instead of a synchronous throw.
   */
  async getAppConfigByUid(userId: string | number): Promise<ApiEnvelope<SettingEntry[] | null>> {
    return this.request({ method: 'GET', url: this.userSettingsUrl(userId) });
  }

  async setAppConfigByUid(userId: string | number, data: SettingEntry) {
    return this.request({ method: 'POST', url: this.userSettingsUrl(userId), data });
  }

  async getUserConfigByKey(userId: string | number, key: string): Promise<ApiEnvelope<SettingEntry | null>> {
    return this.request({ method: 'GET', url: `${this.userSettingsUrl(userId)}/${pathSegment(key)}` });
  }

  getLatestAppVersion() {
    return this.request({ method: 'GET', url: `${this.baseUrl}/configuration/api/versions/latest` });
  }

  async getRegionMatch(region: string) {
    const url = `${this.baseUrl}/masterAccount/api/regions/${pathSegment(region)}/match`;
    return this.request({ method: 'GET', url });
  }

  private userSettingsUrl(userId: string | number) {
    return `${this.baseUrl}/configuration/api/users/${pathSegment(userId)}/settings`;
  }
}
