import { type BrokerAccount, brokerOfAccountId, findAccount, isPaperMoney } from './brokers';

export type BrokerEventProps = Record<string, unknown>;
type BrokerEventSink = (event: string, properties: BrokerEventProps) => void;

export interface BrokerTrackContext {
  /** The list belongs to the present sign-in. */
  loaded: boolean;
  accounts: readonly BrokerAccount[];
  defaultAccountId?: string | null;
}

let sink: BrokerEventSink | undefined;
let readContext: (() => BrokerTrackContext) | undefined;

export const configureBrokerTracker = (next: BrokerEventSink) => void (sink = next);
export const configureBrokerTrackContext = (provider: () => BrokerTrackContext) => void (readContext = provider);

/** A report must never disturb the action that it tells of. */
function quietly<Result>(work: () => Result): Result | undefined {
  try {
    return work();
  } catch {
    return undefined;
  }
}

const boundCount = ({ accounts }: BrokerTrackContext) => accounts.filter((account) => !isPaperMoney(account)).length;

function accountClass(account?: BrokerAccount) {
  if (!account) return undefined;
  if (isPaperMoney(account)) return 'paper';
  return account.access === 'trade' ? 'trade' : 'readonly';
}

function accountType(
  { accounts, defaultAccountId }: BrokerTrackContext,
  { account_id, to_account, broker_id }: BrokerEventProps,
) {
  const named = findAccount(accounts, account_id) ?? findAccount(accounts, to_account);
  if (named) return accountClass(named);
  if (broker_id && typeof broker_id === 'string') return broker_id === 'quintara' ? 'trade' : 'readonly';
  return accountClass(findAccount(accounts, defaultAccountId));
}

export function brokerCommonProps(properties: BrokerEventProps = {}): BrokerEventProps {
  const context = readContext?.();
  if (!context?.loaded) return {};
  const bound_count = boundCount(context);
  const account_type = accountType(context, properties);
  return {
    user_segment: bound_count > 0 ? 'bound' : 'old_unbound',
    bound_count,
    ...(account_type && { account_type }),
  };
}

export function trackBroker(event: string, properties: BrokerEventProps = {}) {
  quietly(() => sink?.(event, { ...brokerCommonProps(properties), ...properties }));
}

/** Reports count the built-in paper account as Quintara's. */
export const trackBrokerId = (broker?: string) => (broker === 'paper' ? 'quintara' : broker);

export function trackBrokerOfAccount(accountId?: string | null) {
  if (!accountId) return undefined;
  const listed = quietly(() => findAccount(readContext?.().accounts ?? [], accountId));
  return trackBrokerId(listed?.broker ?? brokerOfAccountId(accountId));
}

/** How a button press names the account that it is about. */
export const accountTrackProps = ({ broker, account_id }: BrokerAccount) => ({
  broker_id: trackBrokerId(broker),
  account_id,
});

export const BROKER_PAGE_TYPE: Partial<Record<string, string>> = {
  broker_bind_panel: 'modal',
  my_accounts: 'list',
  account_detail: 'detail',
};

export function trackBrokerPage(page_id: string, entry_point?: string | null, extra: BrokerEventProps = {}) {
  const page_type = BROKER_PAGE_TYPE[page_id];
  trackBroker('page_view', {
    page_id,
    ...(page_type && { page_type }),
    page_path: `/${page_id}`,
    ...(entry_point && { entry_point }),
    ...extra,
  });
}

function ctaEntryPoint(pageId: string, button: string) {
  if (pageId === 'broker_bind_panel') return undefined;
  if (pageId === 'my_accounts' || pageId === 'account_detail') return 'my_accounts';
  return button === 'btn_promo_go' ? 'promo_chip' : 'home_brief';
}

export function trackBrokerCta(page_id: string, btn_name: string, extra: BrokerEventProps = {}) {
  const entry_point = ctaEntryPoint(page_id, btn_name);
  trackBroker('cta_click', { page_id, btn_name, ...(entry_point && { entry_point }), ...extra });
}

export const CARD_TRACK_KIND: Partial<Record<string, string>> = {
  focus: 'morning',
  alert: 'holding',
  review: 'holding',
  live: 'live_analysis',
  cash: 'cash',
};

export const trackCardKind = (kind?: string | null) => (kind ? (CARD_TRACK_KIND[kind] ?? kind) : undefined);

const FEED_TAG_TRACK_KIND = new Map<unknown, string>([
  ['daily_report_card', 'morning'],
  ['positions_card', 'holding'],
  ['investor_education_card', 'edu'],
]);

export function feedCardTrackKind(card?: { card_form?: string; tag?: string } | null) {
  if (!card) return undefined;
  return card.card_form === 'cash' ? 'cash' : (FEED_TAG_TRACK_KIND.get(card.tag) ?? 'live_analysis');
}

export function authResultOf(failReason?: string | null) {
  if (!failReason) return 'success';
  if (failReason === 'denied') return 'denied';
  return ['closed', 'popup_blocked', 'timeout'].includes(failReason) ? 'abandoned' : 'error';
}

export interface AuthBegin {
  startedAt: number;
  common: BrokerEventProps;
}

interface AuthResult {
  begin: AuthBegin;
  broker: string;
  entry: string;
  reauth?: boolean;
  /** Missing after a success. */
  failReason?: string;
  errorCode?: string;
  endedAt?: number;
}

export const beginAuthTrack = (broker_id: string): AuthBegin => ({
  startedAt: Date.now(),
  common: quietly(() => brokerCommonProps({ broker_id })) ?? {},
});

/** Describes the person as they were when the authorisation began. */
export function trackAuthResult({ begin, broker, entry, reauth, failReason, errorCode, endedAt }: AuthResult) {
  const context = quietly(() => readContext?.());
  trackBroker('broker_auth_result', {
    ...begin.common,
    broker_id: broker,
    entry_point: entry,
    is_reauth: Boolean(reauth),
    result: authResultOf(failReason),
    fail_reason: failReason,
    error_code: errorCode,
    duration_ms: Math.max(0, (endedAt ?? Date.now()) - begin.startedAt),
    ...(context?.loaded && { bound_count_after: boundCount(context) }),
    report_by: 'client',
  });
}
