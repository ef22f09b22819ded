import { configureActivationTracking } from './activation';
import {
  setQuintaraBindUserProfile,
  trackHotCardClick,
  trackHotcardVoteClick,
  trackQuintaraBindCardClick,
} from './cardTrackers';
import { validateVeltaEvent } from './schema';
import { type AuthState, configureVeltaAnalytics } from './session';
import { recordReports } from './testClient';
import {
  trackAuthGateView,
  trackBrokerEvent,
  trackChatStopClick,
  trackCtaClick,
  trackNetworkError,
  trackOrderSuccess,
  trackPageView,
  trackQueryResponse,
  trackQuerySubmit,
} from './trackers';

let authState: AuthState;
let reports: ReturnType<typeof recordReports>;

beforeEach(() => {
  authState = 'logged_in';
  configureVeltaAnalytics({
    platform: 'android',
    environment: 'staging',
    getLocale: () => 'zh-Hant',
    getAuthState: () => authState,
  });
  reports = recordReports();
});
afterEach(() => {
  expect(reports.events.flatMap(([event, properties]) => validateVeltaEvent(event, properties))).toEqual([]);
});

const clientProperties = { src_bs_id: 2, isH5: false, client: 'derized_uzivar' };
const commonProperties = {
  platform: 'android',
  locale: 'zh-Hant',
  environment: 'staging',
  schema_version: '1',
  session_id: expect.any(String),
};

test('plain events carry their own properties, schema events the common ones too', () => {
  trackNetworkError({ rq_time: 12 });
  trackOrderSuccess({ order_id: 'o1', symbols: undefined });
  trackPageView({ page_id: 'app_home', page_type: 'home', page_path: '/(tabs)/home', entry_point: undefined });
  expect(reports.events).toStrictEqual([
    ['velta_native_netword_error', { rq_time: 12, ...clientProperties }],
    ['velta_order_success', { order_id: 'o1', ...clientProperties }],
    [
      'page_view',
      {
        ...commonProperties,
        page_id: 'app_home',
        page_type: 'home',
        page_path: '/(tabs)/home',
        auth_state: 'logged_in',
        ...clientProperties,
      },
    ],
  ]);
});

test('a button counts only where its page registers it', () => {
  trackCtaClick({ btn_name: 'btn_back_home', page_id: 'app_chat_detail' });
  trackCtaClick({ btn_name: 'btn_back_home', page_id: 'app_chat_new', placement: 'chat_header' });
  trackBrokerEvent('cta_click', { btn_name: 'btn_logout', page_id: 'my_accounts' });
  trackBrokerEvent('cta_click', { btn_name: 'btn_account_detail', page_id: 'my_accounts', auth_state: 'x' });
  trackBrokerEvent('cta_click', { btn_name: 7 });
  expect(reports.events.map(([, { page_id, auth_state }]) => [page_id, auth_state])).toEqual([
    ['app_chat_new', 'logged_in'],
    ['my_accounts', 'logged_in'],
  ]);
});

test('the sign-in gate is always met by a guest, and other broker events name no sign-in state', () => {
  trackAuthGateView({ gate_target: 'account', entry_point: 'auth_guard' });
  trackBrokerEvent('broker_auth_start', { broker_id: 'b', entry_point: 'e', locale: 'en' });
  expect(reports.events[0]![1]).toMatchObject({ auth_state: 'guest' });
  expect(reports.events[1]![1]).toStrictEqual({
    ...commonProperties,
    broker_id: 'b',
    entry_point: 'e',
    locale: 'en',
    ...clientProperties,
  });
});

test('question, stop and answer share a turn', async () => {
  const store = { get: jest.fn(async () => null), set: jest.fn(async () => {}) };
  configureActivationTracking({ store, track: jest.fn(), getAuthState: () => authState });
  const question = { conversation_id: 'c1', input_method: 'keyboard', is_velta_pro: false } as const;
  const answer = { conversation_id: 'c1', response_length: 5, is_velta_pro: false } as const;
  trackQuerySubmit({ ...question, entry_source: 'skillcard', skill_name: 'earnings', submitted_at: Date.now() });
  trackChatStopClick({ conversation_id: 'c1' });
  trackQueryResponse({ ...answer, status: 'partial' });
  trackQuerySubmit({ ...question, entry_source: 'home_input', entry_point: 'btn_x' });
  trackQueryResponse({ ...answer, status: 'fail', fail_reason: 'busy' });
  expect(store.get).not.toHaveBeenCalled();
  trackQueryResponse({ ...answer, status: 'success' });
  expect(store.get).toHaveBeenCalled();

  const [firstQuestion, stop, firstAnswer, secondQuestion, failure, unasked] = reports.events.map(([, own]) => own);
  expect(firstQuestion).toStrictEqual({
    ...commonProperties,
    conversation_id: 'c1',
    turn_index: 1,
    query_type: 'skill_card',
    entry_point: 'btn_skill_earnings',
    input_method: 'keyboard',
    is_velta_pro: false,
    auth_state: 'logged_in',
    ...clientProperties,
  });
  expect(stop).toMatchObject({ turn_index: 1, elapsed_ms: expect.any(Number) });
  expect(firstAnswer).toMatchObject({ turn_index: 1, latency_ms: expect.any(Number), status: 'partial' });
  expect(secondQuestion).toMatchObject({ turn_index: 2, entry_point: 'btn_x' });
  expect(failure).toMatchObject({ turn_index: 2, fail_reason: 'busy' });
  expect(unasked).toMatchObject({ turn_index: 1, status: 'success' });
  expect(unasked).not.toHaveProperty('latency_ms');
});

test('a card without stocks has an empty symbol only in the older events', () => {
  trackHotCardClick({ card_id: '1', tag: 't', symbol: '', card_position: 1, page_id: 'app_home', action: 'save' });
  trackHotcardVoteClick({ card_id: '1', tag: 't', symbol: '', vote: 'agree', action: 'select' });
  expect(reports.events[0]![1]).not.toHaveProperty('symbol');
  expect(reports.events[1]![1]).toMatchObject({ symbol: '' });
});

test('the Quintara link shows in events and profile', () => {
  authState = 'guest';
  trackQuintaraBindCardClick({ card_type: 'input_entry', chat_id: '' });
  expect(reports.events).toStrictEqual([
    ['velta_quintara_bind_card_click', { card_type: 'input_entry', is_login: false, ...clientProperties }],
  ]);
  setQuintaraBindUserProfile({ bound: true });
  setQuintaraBindUserProfile({ bound: false, accountType: 'paper' });
  expect(reports.profile).toEqual([
    { is_bind_qv: true, qv_account_type: 'live' },
    { is_bind_qv: false, qv_account_type: 'none' },
  ]);
});
