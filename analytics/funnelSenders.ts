import * as browserSensors from './delivery/browserSensors';
import type { EventProperties } from './delivery/collectorClient';

/** Which of the maker's businesses an event comes from. */
export enum SourceBusinessId {
  Quintara = 1,
  Velta = 2,
}

export const VeltaSensorsClient = { native: 'derized_uzivar', web: 'rizuvad_web', mp: 'rizuvad_mp' } as const;

export const SensorsVerifyCodeScene = {
  login: 'login',
  bind_phone_number: 'bind_phone_number',
  bind_email: 'bind_email',
} as const;

/** Funnel events that the product's clients share. */
export const SensorsEventIds = {
  wardlow_stockDetailsEntranceClick: 'wardlow_stockDetailsEntranceClick',
  wardlow_selectionPageView: 'wardlow_selectionPageView',
  wardlow_confirmOrderClick: 'wardlow_confirmOrderClick',
  bind_register_h5: 'login_userRegister',
  login_userSource: 'login_userSource',
  login_google_recaptcha_show: 'login_google_recaptcha_show',
  login_google_recaptcha_success: 'login_google_recaptcha_success',
  login_google_recaptcha_error: 'login_google_recaptcha_error',
  ali_captcha_initial_success: 'ali_captcha_initial_success',
  ali_captcha_initial_error: 'ali_captcha_initial_error',
  ali_captcha_verify_success: 'ali_captcha_verify_success',
  ali_captcha_verify_error: 'ali_captcha_verify_error',
  start_request_code: 'start_request_code',
  response_request_code: 'response_request_code',
  start_request_verify_code: 'start_request_verify_code',
  response_verify_code: 'response_verify_code',
  login_discernCode: 'login_discernCode',
  website_download_btn_click: 'website_download_btn_click',
  website_download_qrCode_show: 'website_download_qrCode_show',
  website_mcp_copy_click: 'website_mcp_copy_click',
  website_mcp_cta_click: 'website_mcp_cta_click',
  da_h5downloadAppBtn_click: 'da_h5downloadAppBtn_click',
  da_h5veltaChatSharePage_continueChatBtn_click: 'da_h5veltaChatSharePage_continueChatBtn_click',
  earnings_catalyst_date_select: 'earnings_catalyst_date_select',
  earnings_catalyst_card_view: 'earnings_catalyst_card_view',
  earnings_catalyst_analyze_click: 'earnings_catalyst_analyze_click',
  earnings_catalyst_powered_by_click: 'earnings_catalyst_powered_by_click',
  velta_verify_code_btn_click: 'velta_verify_code_btn_click',
  velta_register_start_btn_click: 'velta_register_start_btn_click',
  click_trade_symbol: 'click_trade_symbol',
  placeOrder_limitOrderConfirm: 'placeOrder_limitOrderConfirm',
  placeOrder_marketOrderView: 'placeOrder_marketOrderView',
  trade_didClickConfirmButton: 'trade_didClickConfirmButton',
  trade_afterInputTransactionCode: 'trade_afterInputTransactionCode',
  order_submit_succ: 'order_submit_succ',
} as const;

export type SendEvent = (event: string, properties?: EventProperties) => void;
type SetProfile = (properties: EventProperties) => void;

/** Neither the e-mail address or phone number nor the code may reach the analytics service; only their kind does. */
export function stripAuthPii(properties: EventProperties = {}): EventProperties {
  const { account, verifyCode, ...rest } = properties;
  if (typeof account !== 'string' || !account) return rest;
  return { ...rest, account_type: account.includes('@') ? 'email' : 'phone' };
}

type FunnelSender = (properties?: EventProperties, send?: SendEvent) => void;

const signInFunnelSender =
  (event: string): FunnelSender =>
  (properties, send = browserSensors.log2sensors) =>
    send(event, { scene: SensorsVerifyCodeScene.login, isH5: true, ...stripAuthPii(properties) });

export const sensorsLogWithStartRequestCode = signInFunnelSender(SensorsEventIds.start_request_code);
export const sensorsLogWithResponseRequestCode = signInFunnelSender(SensorsEventIds.response_request_code);
export const sensorsLogWithStartRequestVerifyCode = signInFunnelSender(SensorsEventIds.start_request_verify_code);
export const sensorsLogWithResponseRequestVerifyCode = signInFunnelSender(SensorsEventIds.response_verify_code);
export const sensorsLogWithLoginDiscernCode = signInFunnelSender(SensorsEventIds.login_discernCode);

export const sensorsLogWithBindRegisterH5: FunnelSender = (properties, send = browserSensors.log2sensors) =>
  send(SensorsEventIds.bind_register_h5, stripAuthPii(properties));

/** Notes on the person's profile, and reports, which channel brought them here. */
export function sensorsLogWithLoginUserSource(
  { channelId, channelName }: { channelId: string; channelName: string },
  properties?: EventProperties,
  setProfile: SetProfile = browserSensors.sensorSettingPublicProperties,
  send: SendEvent = browserSensors.log2sensors,
) {
  setProfile({ source_id_client: channelId, source_name_client: channelName });
  const referral = typeof document === 'undefined' ? '' : (document.referrer ?? '');
  send(SensorsEventIds.login_userSource, { ...properties, referral });
}

export function sensorsLogWithAliCaptchaInitial(succeeded: boolean, send: SendEvent = browserSensors.log2sensors) {
  send(succeeded ? SensorsEventIds.ali_captcha_initial_success : SensorsEventIds.ali_captcha_initial_error);
}

export function sensorsLogWithAliCaptchaVerify(succeeded: boolean, send: SendEvent = browserSensors.log2sensors) {
  send(succeeded ? SensorsEventIds.ali_captcha_verify_success : SensorsEventIds.ali_captcha_verify_error);
}
