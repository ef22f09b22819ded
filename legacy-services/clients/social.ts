/*
 * Passes privacy settings, trade activity and Telegram account linking to the gateway, one request
 * for each method, with bodies unchanged.
 */
import { GatewayApi, type Id } from './GatewayApi';

export class PrivacyApi extends GatewayApi {
  loadPrivacySettings() {
    return this.get('/profile/api/privacy');
  }

  updatePrivacySettings(data: object) {
    return this.post('/profile/api/privacy', data);
  }

  /**
   * The key goes into the path and only data forms the body.
   */
  syncTradeActivity(key: Id, data: object) {
    return this.post(`/social/api/moments/sync/${key}`, data);
  }
}

export class TelegramApi extends GatewayApi {
  auth(data: object) {
    return this.post('/channel/api/telegram/auth', data);
  }

  getUserToken(id: Id) {
    return this.get(`/channel/api/telegram/${id}/user/token`);
  }

  unbind(id: Id, data: object) {
    return this.post(`/channel/api/telegram/${id}/unbind`, data);
  }
}
