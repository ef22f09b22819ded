/*
 * Covers the profile, the invite code and three status reads. The profile and invite methods
 * return the whole reply and let failures reach the caller, while the status reads go through
 * `readData`, which unwraps the payload and does not reject.
 */
import { BaseApi } from './BaseApi';

export class ProfileApi extends BaseApi {
  getUserProfile() {
    return this.request({ method: 'GET', url: `${this.baseUrl}/profile/api/users/profile` });
  }

  updateUserProfile(data: { nickname?: string; avatar?: string }) {
    return this.request({ method: 'PUT', url: `${this.baseUrl}/profile/api/users/profile`, data });
  }

  getShareCode() {
    return this.request({ method: 'GET', url: `${this.baseUrl}/promotion/api/invite/code` });
  }

  bindInviter(inviteCode: string) {
    return this.request({
      method: 'POST',
      url: `${this.baseUrl}/promotion/api/invite/bindInviter?inviteCode=${encodeURIComponent(inviteCode)}`,
      headers: { resourceId: 'promotion/api/invite/bindInviter' },
    });
  }

  getProfilePrivacy() {
    return this.readData('/profile/api/privacy');
  }

  getCanReadMoments() {
    return this.readData('/social/api/moments/read');
  }

  getMasterAccountStatus() {
    return this.readData('/masterAccount/api/masterAccounts/status');
  }

  /** Gives null when the service refuses or cannot be reached. */
  private async readData(path: string): Promise<unknown> {
    try {
      // The `await` has to stay inside the `try`, or a failed call would skip the `catch`. A code
      // other than 200 also gives null, but without a log entry.
      const { code, data } = await this.request({ method: 'GET', url: `${this.baseUrl}${path}` });
      return code === 200 ? data : null;
    } catch (error) {
      console.error(`[profile] GET ${path} failed`, error);
      return null;
    }
  }
}
