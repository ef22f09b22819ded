import { sensorsProfileSetNative } from './delivery/sensorsClient';
import type { AccountState, AccountType } from './flowIds';
import type { PageId } from './pages';
import { VeltaEvent, type VeltaEventName } from './schema';
import { plainTracker, sendPlain, sendSchema, type Tracker } from './sendEvent';
import { getAuthState } from './session';

const withoutEmpty = (properties: object) =>
  Object.fromEntries(Object.entries(properties).filter(([, value]) => value !== ''));

const cardTracker =
  <Properties extends object>(event: string): Tracker<Properties> =>
  (properties) =>
    sendPlain(event, withoutEmpty(properties));

const schemaCardTracker =
  <Properties extends object>(event: VeltaEventName): Tracker<Properties> =>
  (properties) =>
    sendSchema(event, withoutEmpty(properties));

// Skill cards; positions count from 0

export const trackSkillcardClick = cardTracker<{ skill_name: string; card_position: number }>('velta_skillcard_click');
export const trackSkillcardOptionSelect = cardTracker<{
  skill_name: string;
  option_id: string;
  option_text: string;
  option_position: number;
}>('velta_skillcard_option_select');
export const trackSkillcardPanelClose = cardTracker<{
  skill_name: string;
  option_id?: string;
  close_type: 'option_select' | 'click_outside';
}>('velta_skillcard_panel_close');
export const trackSkillcardPromptSend = cardTracker<{
  skill_name: string;
  option_id: string;
  conversation_id: string;
}>('velta_skillcard_prompt_send');

// Hot cards; positions count from 1

interface HotCardReport {
  card_id: string;
  tag: string;
  symbol?: string;
  card_position: number;
  page_id: PageId;
}

export const trackHotCardImpression = schemaCardTracker<HotCardReport>(VeltaEvent.HOT_CARD_IMPRESSION);
export const trackHotCardClick = schemaCardTracker<
  HotCardReport & { action: 'card_body' | 'save' | 'unsave' | 'open_detail' }
>(VeltaEvent.HOT_CARD_CLICK);
export const trackHotcardSwipe = cardTracker<{
  from_card_id: string;
  to_card_id: string;
  direction: 'left' | 'right';
  swipe_index: number;
}>('velta_hotcard_swipe');
// The next two send the symbol of a card without stocks as the empty text.
export const trackHotcardVoteClick = plainTracker<{
  card_id: string;
  vote: 'agree' | 'disagree';
  action: 'select' | 'cancel';
  tag: string;
  symbol: string;
}>('velta_hotcard_vote_click');
export const trackHotcardAskClick = plainTracker<{
  card_id: string;
  tag: string;
  symbol: string;
  conversation_id: string;
}>('velta_hotcard_ask_click');

// Daily cards; home builds their properties. Positions count from 1

type DailyCardProperties = Readonly<Record<string, unknown>>;

export const trackMorningCardImpression = cardTracker<DailyCardProperties>('morning_card_impression');
export const trackHoldingCardImpression = cardTracker<DailyCardProperties>('holding_card_impression');
export const trackEduCardImpression = cardTracker<DailyCardProperties>('edu_card_impression');
export const trackMorningCardActionClick = cardTracker<DailyCardProperties>('morning_card_action_click');
export const trackHoldingCardActionClick = cardTracker<DailyCardProperties>('holding_card_action_click');
export const trackEduCardActionClick = cardTracker<DailyCardProperties>('edu_card_action_click');
export const trackMorningCardToChat = cardTracker<DailyCardProperties>('morning_card_to_chat');
export const trackHoldingCardToChat = cardTracker<DailyCardProperties>('holding_card_to_chat');
export const trackEduCardToChat = cardTracker<DailyCardProperties>('edu_card_to_chat');
export const trackDailyCardClick = schemaCardTracker<DailyCardProperties>(VeltaEvent.DAILY_CARD_CLICK);

// Quintara account

interface AccountReport {
  account_state: AccountState;
  page_id?: PageId | null;
}

export const trackAccountChipImpression = schemaCardTracker<
  AccountReport & { placement: string; account_label: string }
>(VeltaEvent.ACCOUNT_CHIP_IMPRESSION);
export const trackAccountChipClick = schemaCardTracker<
  AccountReport & {
    placement: string;
    click_result: 'open_bind_guide' | 'open_account_panel';
    bind_flow_id?: string;
  }
>(VeltaEvent.ACCOUNT_CHIP_CLICK);
export const trackAccountPanelView = schemaCardTracker<AccountReport>(VeltaEvent.ACCOUNT_PANEL_VIEW);
export const trackAccountPanelClick = schemaCardTracker<
  AccountReport & { action: 'enable_trading' | 'revoke' | 'close' | 'other_broker' | 'switch' }
>(VeltaEvent.ACCOUNT_PANEL_CLICK);

interface AccountSwitchReport {
  from_account_type: AccountType;
  to_account_type: AccountType;
}

export const trackAccountSwitchConfirm = schemaCardTracker<AccountSwitchReport & { action: 'confirm' | 'cancel' }>(
  VeltaEvent.ACCOUNT_SWITCH_CONFIRM,
);
export const trackAccountSwitchResult = schemaCardTracker<
  AccountSwitchReport & {
    entry: 'settings' | 'account_entry' | 'chat_card';
    status: 'success' | 'fail';
    fail_code?: string;
    fail_reason?: string;
    latency_ms: number;
  }
>(VeltaEvent.ACCOUNT_SWITCH_RESULT);

export const trackQuintaraBindStart = cardTracker<{
  entry: string;
  bind_flow_id: string;
  entry_point: string;
  open_method: string;
  card_type: string;
  is_reauth: boolean;
  status: 'started' | 'blocked_in_progress';
  attempt_index: number;
}>('velta_quintara_bind_start');

export function trackQuintaraBindSuccess(success: { entry: string }) {
  sendPlain('velta_quintara_bind_success', success);
  sensorsProfileSetNative({ is_bind_qv: true });
}

export const trackQuintaraBindFail = cardTracker<{ entry: string; fail_reason: string }>('velta_quintara_bind_fail');

interface BindCardReport {
  card_type: string;
  chat_id?: string;
}

export const trackQuintaraBindCardExposure = cardTracker<BindCardReport>('velta_quintara_bind_card_exposure');
export const trackQuintaraBindCardClick = (card: BindCardReport) =>
  sendPlain('velta_quintara_bind_card_click', {
    ...withoutEmpty(card),
    is_login: getAuthState() === 'logged_in',
  });

interface BindFlowReport {
  bind_flow_id: string;
  entry_point: string;
}

export const trackQvBindGuideView = schemaCardTracker<BindFlowReport & { page_id?: PageId | null }>(
  VeltaEvent.QV_BIND_GUIDE_VIEW,
);
export const trackQvBindGuideClick = schemaCardTracker<BindFlowReport & { action: 'bind_now' | 'close' | 'later' }>(
  VeltaEvent.QV_BIND_GUIDE_CLICK,
);
export const trackQvBindTokenResult = schemaCardTracker<
  BindFlowReport & { status: 'success' | 'fail'; fail_code?: string; latency_ms: number }
>(VeltaEvent.QV_BIND_TOKEN_RESULT);
export const trackQvBindPageLoad = schemaCardTracker<
  BindFlowReport & { load_status: 'success' | 'fail'; load_ms?: number; fail_reason?: string; is_reauth: boolean }
>(VeltaEvent.QV_BIND_PAGE_LOAD);
export const trackQvBindResult = schemaCardTracker<
  BindFlowReport & {
    status: 'success' | 'fail' | 'cancel';
    fail_reason?: string;
    fail_message_raw?: string;
    cancel_type?: 'gesture' | 'close_button' | 'quintara_deny';
    account_type?: AccountType;
    duration_ms?: number;
    is_reauth: boolean;
  }
>(VeltaEvent.QV_BIND_RESULT);
export const trackQvUnbindResult = schemaCardTracker<{
  account_type?: AccountType | null;
  page_id?: PageId | null;
  action: 'confirm' | 'cancel';
  status?: 'success' | 'fail';
  fail_code?: string;
}>(VeltaEvent.QV_UNBIND_RESULT);

/** Notes on the person's profile whether a Quintara account is linked. */
export const setQuintaraBindUserProfile = (link: { bound: boolean; accountType?: AccountType | null }) =>
  sensorsProfileSetNative({
    is_bind_qv: link.bound,
    qv_account_type: link.bound ? link.accountType || 'live' : 'none',
  });

// Pro waitlist

export const trackVeltaProWaitlistImpression = schemaCardTracker<{
  waitlist_status: string;
  queue_position?: number | null;
  page_id: PageId;
  placement: string;
}>(VeltaEvent.VELTA_PRO_WAITLIST_IMPRESSION);
export const trackVeltaProWaitlistClick = schemaCardTracker<{
  action: 'join' | 'flip' | 'question_answer' | 'back';
  question_id?: string;
  waitlist_status: string;
  page_id: PageId;
  placement: string;
  pro_flow_id?: string | null;
}>(VeltaEvent.VELTA_PRO_WAITLIST_CLICK);
export const trackVeltaProWaitlistSubmit = schemaCardTracker<{
  status: 'success' | 'fail';
  answer_count?: number;
  fail_reason?: string;
  queue_position?: number | null;
  placement: string;
  pro_flow_id?: string | null;
}>(VeltaEvent.VELTA_PRO_WAITLIST_SUBMIT);
