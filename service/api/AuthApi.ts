import type { ApiEnvelope } from '../requestTypes';
import { BaseApi } from './BaseApi';
import type { CaptchaChannel, CaptchaType, LoginType, OauthProvider, RegisterType } from './enums';
import { pathSegment } from './pathSegment';

interface CodeRequest {
  type: CaptchaType;
  identity: string;
  captchaChannel: `${CaptchaChannel}`;
  /** Token of a solved captcha. */
  securityToken?: string;
}

interface CodeCheck {
  type: CaptchaType;
  identity: string;
  captcha: string;
}

interface Registration {
  accessToken: string;
  type: RegisterType;
  region: string;
  activity: { invitationCode: string };
}

interface Login {
  accessToken: string;
  type: LoginType;
  identity: string;
}

interface OauthToken {
  provider: `${OauthProvider}`;
  thirdToken: string;
}

interface OauthBinding {
  thirdToken: string;
  bindToken: string;
}

/** Sign-in, registration and the account's credentials. */
export class AuthApi extends BaseApi {
  getCountryReqUrl(language: string) {
    return `${this.baseUrl}/geolocation/api/countries?smsAvailable=true&sticky=false&language=${language}`;
  }

  getCountryList(language: string) {
    return this.request({ method: 'GET', url: this.getCountryReqUrl(language) });
  }

  /** Whether a captcha must be solved before a code is sent. */
  needCaptcha(channel: `${CaptchaChannel}`, type: CaptchaType, identity: string) {
    const query = `captcha_type=${channel}&type=${type}&identity=${encodeURIComponent(identity)}`;
    return this.request({
      method: 'GET',
      url: `${this.baseUrl}/verification/api/captcha/app/security/anonymous/doRisk?${query}`,
    });
  }

  sendCaptcha(data: CodeRequest) {
    return this.request({
      method: 'POST',
      url: `${this.baseUrl}/verification/api/captcha/app/security/anonymous`,
      data,
      headers: { platformType: '3' },
    });
  }

  verifyCaptcha(data: CodeCheck) {
    return this.request({ method: 'PATCH', url: `${this.baseUrl}/verification/api/captcha`, data });
  }

  isRegister(type: CaptchaType, identity: string): Promise<ApiEnvelope<{ existent: boolean } | null>> {
    // The service knows the identity with a bare "@"; "+" and "&" would make it read another address.
    const value = encodeURIComponent(identity).replace(/%40/g, '@');
    return this.request({
      method: 'GET',
      url: `${this.baseUrl}/account/api/users/accounts?type=${type}&identity=${value}`,
    });
  }

  register(data: Registration) {
    return this.request({ method: 'POST', url: `${this.baseUrl}/account/api/users/accounts`, data });
  }

  login(data: Login) {
    return this.request({ method: 'POST', url: `${this.baseUrl}/account/api/token`, data });
  }

  async verifyOauthToken(channel: string, data: OauthToken) {
    const url = `${this.baseUrl}/verification/api/oauth/${pathSegment(channel)}/token`;
    return this.request({ method: 'POST', url, data });
  }

  async bindOauthByChannel(channel: string, data: OauthBinding) {
    const url = `${this.baseUrl}/verification/api/oauth/${pathSegment(channel)}/bind`;
    return this.request({ method: 'POST', url, data });
  }

  deleteAccount({ captcha }: { captcha: string }) {
    return this.request({ method: 'POST', url: `${this.baseUrl}/_api/users/accounts/logoff`, data: { captcha } });
  }

  getChannelReqUrl() {
    return `${this.baseUrl}/configuration/api/sources`;
  }

  getChannel(headers?: Record<string, string>) {
    return this.request({ method: 'GET', url: this.getChannelReqUrl(), headers });
  }

  verifyToken(data: object) {
    return this.request({ method: 'PATCH', url: `${this.baseUrl}/verification/api/token`, data });
  }

  refreshToken() {
    return this.request({ method: 'PUT', url: `${this.baseUrl}/account/api/token` });
  }

  logout() {
    return this.request({ method: 'DELETE', url: `${this.baseUrl}/account/api/token` });
  }

  passwordLogin(data: object) {
    return this.request({ method: 'POST', url: `${this.baseUrl}/account/api/token`, data });
  }

  changePassword(data: object) {
    return this.request({ method: 'PATCH', url: `${this.baseUrl}/_api/users/accounts/password`, data });
  }

  supplementPassword(data: object) {
    return this.request({ method: 'POST', url: `${this.baseUrl}/account/api/users/accounts/password`, data });
  }

  forgotPassword(data: object) {
    return this.request({ method: 'PUT', url: `${this.baseUrl}/_api/users/accounts/password`, data });
  }

  bindIdentity(data: object) {
    return this.request({ method: 'POST', url: `${this.baseUrl}/account/api/users/accounts/identity`, data });
  }

  updateIdentity(data: object) {
    return this.request({ method: 'PATCH', url: `${this.baseUrl}/_api/users/accounts/identity`, data });
  }

  setTransactionCode(data: object) {
    return this.request({
      method: 'POST',
      url: `${this.baseUrl}/masterAccount/api/masterAccounts/transactionCode`,
      data,
    });
  }

  verifyTransactionCode(data: object) {
    return this.request({
      method: 'POST',
      url: `${this.baseUrl}/masterAccount/api/masterAccounts/transactionCode/verification`,
      data,
    });
  }

  updateTransactionCode(data: object) {
    return this.request({
      method: 'PATCH',
      url: `${this.baseUrl}/masterAccount/api/masterAccounts/transactionCode`,
      data,
    });
  }

  verifyIDNumber(data: object) {
    return this.request({
      method: 'POST',
      url: `${this.baseUrl}/masterAccount/api/masterAccounts/idNumber/verification`,
      data,
    });
  }

  forgotTransactionCode(data: object) {
    return this.request({ method: 'PUT', url: `${this.baseUrl}/_api/masterAccounts/transactionCode`, data });
  }

  getSecurityStatus() {
    return this.request({ method: 'GET', url: `${this.baseUrl}/_api/users/accounts/security/status` });
  }

  updateNickname(data: object) {
    return this.request({ method: 'PATCH', url: `${this.baseUrl}/profile/api/users/profile/nickname`, data });
  }

  verifyLoginPassword(data: object) {
    return this.request({
      method: 'POST',
      url: `${this.baseUrl}/account/api/users/accounts/password/verification`,
      data,
    });
  }

  getAnonymousToken() {
    return this.request({ method: 'POST', url: `${this.baseUrl}/account/api/token/virtualization`, data: {} });
  }

  bindOauth(data: object) {
    return this.request({ method: 'POST', url: `${this.baseUrl}/account/api/oauth/bind`, data });
  }
}
