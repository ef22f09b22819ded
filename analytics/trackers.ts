import { maybeTrackActivationComplete } from './activation';
import { logAppsFlyerCompleteRegistration } from './delivery/attribution';
import type { EventProperties } from './delivery/collectorClient';
import { logFacebookCompleteRegistration } from './delivery/facebook';
import { type CtaDescriptor, isRegisteredCta, type PageId, type PageType } from './pages';
import {
  beginQueryTurn,
  completeQueryTurn,
  entryPointFromEntrySource,
  peekOpenQueryTurn,
  queryTypeFromEntrySource,
} from './queryTurns';
import { VeltaEvent } from './schema';
import {
  plainTracker,
  schemaTracker,
  sendPlain,
  sendSchema,
  sendSchemaWithAuthState,
  signalTracker,
} from './sendEvent';

// Pages and buttons

interface PageViewReport {
  page_id: PageId;
  page_type: PageType;
  page_path: string;
  entry_point?: string;
}

export const trackPageView = (page: PageViewReport) => sendSchemaWithAuthState(VeltaEvent.PAGE_VIEW, page);

/** Drops a button that its page does not register. */
export function trackCtaClick(cta: CtaDescriptor) {
  if (isRegisteredCta(cta.page_id, cta.btn_name)) sendSchemaWithAuthState(VeltaEvent.CTA_CLICK, cta);
}

/** The broker accounts build their events themselves and send all of them through here. */
export function trackBrokerEvent(event: string, properties: EventProperties = {}) {
  if (event === VeltaEvent.PAGE_VIEW) sendSchemaWithAuthState(event, properties);
  else if (event !== VeltaEvent.CTA_CLICK) sendSchema(event, properties);
  else if (isRegisteredCta(String(properties.page_id), String(properties.btn_name))) {
    sendSchemaWithAuthState(event, properties);
  }
}

// App start and network

export const trackAppFirstOpen = schemaTracker<{ mmp_media_source?: string; campaign?: string; device_id: string }>(
  VeltaEvent.APP_FIRST_OPEN,
);

/** Milliseconds from the start of the request to its failure. The name is spelled so on the wire. */
export const trackNetworkError = plainTracker<{ rq_time: number }>('velta_native_netword_error');

// Sign-in

export type AuthMethod = 'phone' | 'email' | 'google' | 'apple';
export type SendChannel = 'phone' | 'email';

export const trackAuthGateView = (gate: { gate_target: string; entry_point: string }) =>
  sendSchema(VeltaEvent.AUTH_GATE_VIEW, { ...gate, auth_state: 'guest' });

export const trackAuthStart = schemaTracker<{ auth_method: AuthMethod; entry_point: string; page_id: PageId }>(
  VeltaEvent.AUTH_START,
);

interface AuthResultReport {
  auth_type: 'login' | 'signup';
  auth_method: AuthMethod;
  status: 'success' | 'fail';
  fail_reason?: string;
  user_id?: string;
}

export function trackAuthResult(result: AuthResultReport) {
  sendSchema(VeltaEvent.AUTH_RESULT, result);
  if (result.auth_type !== 'signup' || result.status !== 'success') return;
  logFacebookCompleteRegistration(result.auth_method);
  void logAppsFlyerCompleteRegistration(result.auth_method);
}

export const trackAuthOtpView = plainTracker<{ send_channel: SendChannel; scene?: string }>('velta_auth_otp_view');

export const trackAuthOtpSend = plainTracker<{
  send_channel: SendChannel;
  send_type: 'auto' | 'resend';
  resend_count: number;
}>('velta_auth_otp_send');

export const trackAuthOtpResult = plainTracker<{
  send_channel: SendChannel;
  is_success: boolean;
  fail_reason?: string;
  resend_count: number;
  /** Seconds. */
  time_on_page: number;
  scene?: string;
}>('velta_auth_otp_result');

// Chat

export interface QuerySubmitReport {
  conversation_id: string;
  entry_source?: string | null;
  skill_name?: string | null;
  /** Replaces the entry point that follows from the source. */
  entry_point?: string;
  input_method: 'keyboard' | 'voice' | 'attachment';
  is_velta_pro: boolean;
  submitted_at?: number;
}

/** Reports a question and opens its turn. */
export function trackQuerySubmit(report: QuerySubmitReport) {
  const { conversation_id, entry_source, input_method, is_velta_pro } = report;
  sendSchemaWithAuthState(VeltaEvent.QUERY_SUBMIT, {
    conversation_id,
    turn_index: beginQueryTurn(conversation_id, report.submitted_at),
    query_type: queryTypeFromEntrySource(entry_source),
    entry_point: report.entry_point ?? entryPointFromEntrySource(entry_source, report.skill_name),
    input_method,
    is_velta_pro,
  });
}

export interface QueryResponseReport {
  conversation_id: string;
  status: 'success' | 'fail' | 'partial';
  /** Characters of the answer. */
  response_length: number;
  is_velta_pro: boolean;
  model?: string;
  fail_reason?: string;
}

/** Reports the end of an answer and closes the turn of its question. */
export function trackQueryResponse(report: QueryResponseReport) {
  const { conversation_id, status, response_length, is_velta_pro, model, fail_reason } = report;
  const turn = completeQueryTurn(conversation_id);
  sendSchema(VeltaEvent.QUERY_RESPONSE, {
    conversation_id,
    turn_index: turn?.turn_index ?? 1,
    status,
    latency_ms: turn?.latency_ms,
    response_length,
    is_velta_pro,
    model,
    fail_reason,
  });
  if (status === 'success') void maybeTrackActivationComplete();
}

export const trackChatStopClick = (stop: { conversation_id: string; response_length?: number }) =>
  sendSchema(VeltaEvent.CHAT_STOP_CLICK, { ...peekOpenQueryTurn(stop.conversation_id), ...stop });

export const trackMessageFeedback = schemaTracker<{
  action: 'like' | 'dislike' | 'copy' | 'retry';
  conversation_id: string;
  block_id?: string;
}>(VeltaEvent.MESSAGE_FEEDBACK);

export const trackChatInputFocus = signalTracker('velta_chat_input_focus');

type PromptCopyReport = { prompt_key: string; placement: string };
export const trackPromptCopyClick = plainTracker<PromptCopyReport>('velta_prompt_copy_click');
export const trackPromptCopySend = plainTracker<PromptCopyReport>('velta_prompt_copy_send');

export const trackShareClick = plainTracker<{ invite_code?: string; content_id: string; entry: string }>(
  'velta_share_click',
);

export const trackTopbarMenuClick = signalTracker('velta_topbar_menu_click');
export const trackTopbarNewChatClick = signalTracker('velta_topbar_newchat_click');

interface ChatCardReport {
  card_type: string;
  card_id?: string;
  conversation_id?: string;
  block_id?: string;
  /** Counted from 1 among the cards of the message. */
  card_position?: number;
  turn_index?: number;
  is_velta_pro: boolean;
}

export const trackChatCardImpression = schemaTracker<ChatCardReport>(VeltaEvent.CHAT_CARD_IMPRESSION);
export const trackChatCardClick = schemaTracker<ChatCardReport & { action: string; target?: string }>(
  VeltaEvent.CHAT_CARD_CLICK,
);

export const trackOrderSubmit = plainTracker<{ symbols: string[]; order_count: number }>('velta_order_submit');
export const trackOrderSuccess = plainTracker<{ order_id?: string; symbols?: string[] }>('velta_order_success');

// Attachments

export const trackAttachTipImpression = signalTracker('velta_attach_tip_impression');
export const trackAttachTipDismiss = (reason: 'close_btn' | 'plus_btn' | 'composer' | 'pick_success') =>
  sendPlain('velta_attach_tip_dismiss', { dismiss_source: reason });
export const trackAttachPanelOpen = signalTracker('velta_attach_panel_open');
export const trackAttachPick = (kind: 'camera' | 'album' | 'file') =>
  sendPlain('velta_attach_pick', { pick_type: kind });

// Voice

export const trackVoiceStart = signalTracker('velta_voice_start');
export const trackVoicePermissionResult = (status: 'granted' | 'denied') =>
  sendPlain('velta_voice_permission_result', { permission_status: status });
export const trackVoiceRecordFinish = plainTracker<{
  duration_sec: number;
  finish_type: 'empty_3s' | 'timeout_60s' | 'manual' | 'interrupt';
  interrupt_reason?: string;
}>('velta_voice_record_finish');
export const trackVoiceTranscribeResult = plainTracker<{ is_success: boolean; fail_reason?: 'network' | 'backend' }>(
  'velta_voice_transcribe_result',
);

// History and menu

export const trackMenuDrawerView = signalTracker('velta_menu_drawer_view');
export const trackHistoryListView = (count: number) => sendPlain('velta_history_list_view', { list_count: count });
export const trackHistoryCardClick = plainTracker<{
  conversation_id: string;
  /** Counted from 1 within the group. */
  position: number;
  group: 'pinned' | 'today' | 'within_30d' | 'over_30d';
}>('velta_history_card_click');
export const trackHistorySearch = plainTracker<{
  keyword_length: number;
  result_count: number;
  has_result: boolean;
}>('velta_history_search');
export const trackHistoryPin = plainTracker<{ conversation_id: string; action: 'pin' | 'unpin' }>('velta_history_pin');
export const trackHistoryDelete = (chatId: string) => sendPlain('velta_history_delete', { conversation_id: chatId });
export const trackHistoryLoadMore = plainTracker<{ page: number; loaded_count: number }>('velta_history_load_more');

// Settings and profile

export const trackSettingsView = signalTracker('velta_settings_view');
export const trackLanguageSwitch = plainTracker<{ from_lang: string; to_lang: string }>('velta_language_switch');
export const trackLogoutClick = signalTracker('velta_logout_click');
export const trackAccountView = signalTracker('velta_account_view');
export const trackAvatarChangeResult = plainTracker<{
  is_success: boolean;
  file_format: 'png' | 'webp' | 'jpg';
  fail_reason?: string;
}>('velta_avatar_change_result');
export const trackNicknameEditResult = plainTracker<{ is_success: boolean; fail_reason?: string }>(
  'velta_nickname_edit_result',
);
export const trackAccountDeleteResult = plainTracker<{ is_success: boolean; fail_reason?: string }>(
  'velta_account_delete_result',
);

// Onboarding

export const trackOnboardingStepView = schemaTracker<{ step_index: number; step_id: string; total_steps: number }>(
  VeltaEvent.ONBOARDING_STEP_VIEW,
);
export const trackOnboardingStepSubmit = schemaTracker<{
  step_index: number;
  step_id: string;
  answer: string | readonly string[];
  answer_count?: number;
  answer_text?: string;
}>(VeltaEvent.ONBOARDING_STEP_SUBMIT);
export const trackNotificationPromptView = schemaTracker<{ prompt_type: string; page_id: PageId; step_id: string }>(
  VeltaEvent.NOTIFICATION_PROMPT_VIEW,
);
export const trackNotificationPermissionResult = schemaTracker<{
  status: 'granted' | 'denied';
  prompt_type: string;
  entry_point: string;
  skipped_page?: boolean;
}>(VeltaEvent.NOTIFICATION_PERMISSION_RESULT);
export const trackOnboardingComplete = schemaTracker<{
  completed_steps: number;
  duration_ms: number;
  notification_status?: string;
}>(VeltaEvent.ONBOARDING_COMPLETE);
