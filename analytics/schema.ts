import type { EventProperties } from './delivery/collectorClient';
import { findPageDef, isRegisteredCta } from './pages';

/** Sent with every event of the table below. */
export const VELTA_SCHEMA_VERSION = '1';

/** The events that the app shares with the product's website, by the names they have on the wire. */
export const VeltaEvent = {
  PAGE_VIEW: 'page_view',
  CTA_CLICK: 'cta_click',
  AUTH_GATE_VIEW: 'auth_gate_view',
  AUTH_START: 'auth_start',
  AUTH_RESULT: 'auth_result',
  APP_FIRST_OPEN: 'app_first_open',
  QUERY_SUBMIT: 'query_submit',
  QUERY_RESPONSE: 'query_response',
  ACTIVATION_COMPLETE: 'activation_complete',
  ONBOARDING_STEP_VIEW: 'onboarding_step_view',
  ONBOARDING_STEP_SUBMIT: 'onboarding_step_submit',
  NOTIFICATION_PROMPT_VIEW: 'notification_prompt_view',
  NOTIFICATION_PERMISSION_RESULT: 'notification_permission_result',
  ONBOARDING_COMPLETE: 'onboarding_complete',
  CHAT_CARD_IMPRESSION: 'chat_card_impression',
  CHAT_CARD_CLICK: 'chat_card_click',
  ACCOUNT_SWITCH_RESULT: 'account_switch_result',
  HOT_CARD_IMPRESSION: 'hot_card_impression',
  HOT_CARD_CLICK: 'hot_card_click',
  DAILY_CARD_CLICK: 'daily_card_click',
  VELTA_PRO_ENTRY_IMPRESSION: 'velta_pro_entry_impression',
  VELTA_PRO_ENTRY_CLICK: 'velta_pro_entry_click',
  VELTA_PRO_WAITLIST_IMPRESSION: 'velta_pro_waitlist_impression',
  VELTA_PRO_WAITLIST_CLICK: 'velta_pro_waitlist_click',
  VELTA_PRO_WAITLIST_SUBMIT: 'velta_pro_waitlist_submit',
  CHAT_STOP_CLICK: 'chat_stop_click',
  MESSAGE_FEEDBACK: 'message_feedback',
  ACCOUNT_CHIP_IMPRESSION: 'account_chip_impression',
  ACCOUNT_CHIP_CLICK: 'account_chip_click',
  QV_BIND_GUIDE_VIEW: 'qv_bind_guide_view',
  QV_BIND_GUIDE_CLICK: 'qv_bind_guide_click',
  QV_BIND_TOKEN_RESULT: 'qv_bind_token_result',
  QV_BIND_PAGE_LOAD: 'velta_quintara_bind_page_load',
  QV_BIND_RESULT: 'qv_bind_result',
  ACCOUNT_PANEL_VIEW: 'account_panel_view',
  ACCOUNT_PANEL_CLICK: 'account_panel_click',
  ACCOUNT_SWITCH_CONFIRM: 'account_switch_confirm',
  QV_UNBIND_RESULT: 'qv_unbind_result',
  QV_AUTH_PAGE_VIEW: 'qv_auth_page_view',
  QV_AUTH_LOGIN_RESULT: 'qv_auth_login_result',
  QV_AUTH_DECISION: 'qv_auth_decision',
  QV_AUTH_APPROVE_RESULT: 'qv_auth_approve_result',
  BROKER_ENTRY_IMPRESSION: 'broker_entry_impression',
  BROKER_AUTH_START: 'broker_auth_start',
  DIAG_CARD_IMPRESSION: 'diag_card_impression',
  DIAG_CARD_ACTION: 'diag_card_action',
  CHAT_ACCOUNT_SWITCH: 'chat_account_switch',
  BRIEF_ACCOUNT_SWITCH: 'brief_account_switch',
  PROMO_VIEW: 'promo_view',
  PROMO_ACTION: 'promo_action',
  ACCOUNTS_SYNC: 'accounts_sync',
  BROKER_AUTH_RESULT: 'broker_auth_result',
  HOLDINGS_READ_RESULT: 'holdings_read_result',
  BROKER_DISCONNECT: 'broker_disconnect',
  BROKER_AUTH_EXPIRED: 'broker_auth_expired',
} as const;

export type VeltaEventName = (typeof VeltaEvent)[keyof typeof VeltaEvent];

const REQUIRED_PROPERTIES: Record<VeltaEventName, readonly string[]> = {
  page_view: ['page_id', 'page_type', 'page_path'],
  cta_click: ['btn_name', 'page_id'],
  auth_gate_view: ['gate_target'],
  auth_start: ['auth_method'],
  auth_result: ['auth_type', 'auth_method', 'status'],
  app_first_open: [],
  query_submit: ['conversation_id', 'turn_index', 'query_type', 'input_method'],
  query_response: ['conversation_id', 'turn_index', 'status'],
  activation_complete: ['activation_rule', 'is_first_activation'],
  onboarding_step_view: ['step_index', 'step_id', 'total_steps'],
  onboarding_step_submit: ['step_index', 'step_id', 'answer'],
  notification_prompt_view: ['prompt_type', 'page_id', 'step_id'],
  notification_permission_result: ['status', 'prompt_type', 'entry_point'],
  onboarding_complete: ['completed_steps', 'duration_ms'],
  chat_card_impression: ['card_type'],
  chat_card_click: ['card_type', 'action'],
  account_switch_result: ['from_account_type', 'to_account_type', 'status'],
  hot_card_impression: ['card_id', 'page_id'],
  hot_card_click: ['card_id', 'action'],
  daily_card_click: ['card_form', 'action'],
  velta_pro_entry_impression: ['placement', 'page_id', 'is_login', 'waitlist_status'],
  velta_pro_entry_click: ['placement', 'is_login', 'click_result', 'pro_flow_id'],
  velta_pro_waitlist_impression: ['waitlist_status', 'page_id'],
  velta_pro_waitlist_click: ['action'],
  velta_pro_waitlist_submit: ['status'],
  chat_stop_click: ['conversation_id'],
  message_feedback: ['action'],
  account_chip_impression: ['account_state'],
  account_chip_click: ['account_state', 'click_result'],
  qv_bind_guide_view: ['bind_flow_id', 'entry_point'],
  qv_bind_guide_click: ['bind_flow_id', 'entry_point', 'action'],
  qv_bind_token_result: ['bind_flow_id', 'entry_point', 'status'],
  velta_quintara_bind_page_load: ['load_status'],
  qv_bind_result: ['bind_flow_id', 'entry_point', 'status'],
  account_panel_view: ['account_state'],
  account_panel_click: ['account_state', 'action'],
  account_switch_confirm: ['from_account_type', 'to_account_type', 'action'],
  qv_unbind_result: ['action'],
  qv_auth_page_view: ['source'],
  qv_auth_login_result: ['status'],
  qv_auth_decision: ['action'],
  qv_auth_approve_result: ['status'],
  broker_entry_impression: ['entry_point'],
  broker_auth_start: ['broker_id', 'entry_point'],
  diag_card_impression: ['placement'],
  diag_card_action: ['action', 'placement'],
  chat_account_switch: ['to_account', 'scene'],
  brief_account_switch: ['to_account', 'effective'],
  promo_view: ['promo_type'],
  promo_action: ['promo_type', 'action'],
  accounts_sync: ['trigger', 'result'],
  broker_auth_result: ['broker_id', 'result', 'is_reauth'],
  holdings_read_result: ['broker_id', 'result', 'attempt'],
  broker_disconnect: ['broker_id', 'was_active'],
  broker_auth_expired: ['broker_id', 'reason'],
};

const EVENT_NAMES = new Set<string>(Object.values(VeltaEvent));

export const isVeltaEventName = (name: string): name is VeltaEventName => EVENT_NAMES.has(name);

interface ValidationIssue {
  event: string;
  message: string;
}

/** Tells what is wrong with an event. It never keeps one from being sent. */
export function validateVeltaEvent(event: string, properties: EventProperties = {}): ValidationIssue[] {
  if (!isVeltaEventName(event)) return [];
  const messages: string[] = [];
  const isMissing = (name: string) =>
    properties[name] === undefined || properties[name] === null || properties[name] === '';

  for (const name of REQUIRED_PROPERTIES[event]) {
    if (isMissing(name)) messages.push(`缺少必填属性 ${name}`);
  }
  const { page_id: pageId, btn_name: btnName, turn_index: turnIndex } = properties;
  if (event === VeltaEvent.PAGE_VIEW && typeof pageId === 'string' && !findPageDef(pageId)) {
    messages.push(`page_id "${pageId}" 不在页面字典里`);
  }
  if (
    event === VeltaEvent.CTA_CLICK &&
    typeof pageId === 'string' &&
    typeof btnName === 'string' &&
    !isRegisteredCta(pageId, btnName)
  ) {
    messages.push(`btn_name "${btnName}" 未登记在页面 "${pageId}" 的核心 CTA 里`);
  }
  if (event === VeltaEvent.AUTH_GATE_VIEW && properties.gate_target === 'velta_pro_waitlist') {
    for (const name of ['pro_flow_id', 'placement']) {
      if (isMissing(name)) messages.push(`gate_target=velta_pro_waitlist 时缺少 ${name}`);
    }
  }
  const isQuery = event === VeltaEvent.QUERY_SUBMIT || event === VeltaEvent.QUERY_RESPONSE;
  if (isQuery && typeof turnIndex === 'number' && turnIndex < 1) {
    messages.push(`turn_index 必须从 1 开始，收到 ${turnIndex}`);
  }
  return messages.map((message) => ({ event, message }));
}
