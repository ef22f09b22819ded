import { buildSetting } from '@/service/buildSettings';

import { type BrokerAccess, type BrokerDefinition, BROKERS } from './brokerTable';

export * from './brokerTable';

/** One brokerage account. Amounts and times are texts, as the service sends them. */
export interface BrokerAccount {
  /** The broker's id, a colon, and the broker's own id of the account. */
  account_id: string;
  /** "paper" only for the built-in paper account. */
  broker: string;
  name: string;
  nickname?: string;
  /** Masked by the service. */
  account_no?: string;
  mode: 'live' | 'paper';
  /** "needs_reauth": the broker's permission has run out. */
  status: 'active' | 'needs_reauth';
  access: BrokerAccess;
  currency: string;
  /** The empty text until the first sync. */
  total_equity: string;
  day_pnl?: string;
  day_pnl_ratio?: string | number;
  /** Time of the last sync. */
  as_of: string;
  bound_at?: string;
  logo_url?: string;
  /** "never" before the first sync. */
  sync_state?: string;
  can_disconnect: boolean;
}

export interface LinkableBroker extends BrokerDefinition {
  logoUrl?: string;
}

export interface BrokerCatalogEntry extends LinkableBroker {
  /** "oauth": linked through a page in the system browser. */
  authFlow: string;
  bound: boolean;
}

/** Missing until the service has sent it. */
type Catalog = readonly BrokerCatalogEntry[] | null | undefined;

export type GuideBindPlan = { kind: 'panel' } | { kind: 'auth'; broker: BrokerCatalogEntry; reauth: boolean };

export const BROKER_BY_ID: Partial<Record<string, BrokerDefinition>> = Object.fromEntries(
  BROKERS.map((broker) => [broker.id, broker]),
);

export const PAPER_ACCOUNT_ID = 'quintara:paper';

export const BROKER_LOGO_CDN = buildSetting('brokerLogoCdn');

let paperAccountName: string | undefined;

/** The name of the built-in paper account, in the app's language. */
export const getPaperAccountName = () => paperAccountName;
export const setPaperAccountName = (name: string) => void (paperAccountName = name);

const logos = new Map<string, string>();

export function rememberBrokerLogo(broker: string, url?: string | null) {
  if (url) logos.set(broker, url);
}

export const brokerLogoUrl = (broker: string, url?: string | null) =>
  url || logos.get(broker) || `${BROKER_LOGO_CDN}/${broker}.png`;

export const brokerOfAccountId = (accountId: string) => accountId.split(':')[0]!;

export const findAccount = (accounts: readonly BrokerAccount[], accountId: unknown) =>
  accounts.find(({ account_id }) => account_id === accountId);

export const isExpired = ({ status }: BrokerAccount) => status === 'needs_reauth';

/** Virtual money: the built-in paper account, or one that a broker keeps. */
export const isPaperMoney = ({ broker, mode }: BrokerAccount) => broker === 'paper' || mode === 'paper';

export const showcaseBrokers = (catalog: Catalog, count = 3) => catalog?.slice(0, count) ?? [];

/** The brokers that can still be linked. */
export function availableBrokers(catalog: Catalog, excludedIds: Iterable<string> = []): LinkableBroker[] {
  const excluded = new Set(excludedIds);
  const unbound = catalog
    ?.filter(({ bound }) => !bound)
    .map(({ id, name, access, logoUrl }) => ({ id, name, access, logoUrl }));
  return (unbound ?? BROKERS).filter(({ id }) => !excluded.has(id));
}

export const primaryBoundAccount = (accounts: readonly BrokerAccount[]) => accounts.find(({ mode }) => mode === 'live');

/** Grouped by broker, the current account and its broker first. The built-in paper account is last unless current. */
export function orderAccountsForList(accounts: readonly BrokerAccount[], currentId?: string | null): BrokerAccount[] {
  const paper = accounts.filter(({ account_id, broker }) => account_id === PAPER_ACCOUNT_ID || broker === 'paper');
  const others = accounts.filter((account) => !paper.includes(account));
  const current = findAccount(others, currentId);
  const currentFirst = current ? [current, ...others.filter((account) => account !== current)] : others;
  const brokers = [...new Set(currentFirst.map(({ broker }) => broker))];
  const grouped = brokers.flatMap((id) => currentFirst.filter(({ broker }) => broker === id));
  return findAccount(paper, currentId) ? [...paper, ...grouped] : [...grouped, ...paper];
}

/** What tells an account from others of the same name: its nickname, or else its number. */
export function accountMark(
  { account_id, name, nickname, account_no }: BrokerAccount,
  accounts: readonly BrokerAccount[],
) {
  const namesakes = accounts.filter((other) => other.name === name && other.account_id !== account_id);
  if (namesakes.length === 0) return undefined;
  const isOwn = nickname && namesakes.every((other) => other.nickname !== nickname);
  return isOwn ? nickname : account_no || nickname;
}

/** The account's name, with its mark where another account has the same name. */
export const markedName = (account: BrokerAccount, accounts: readonly BrokerAccount[]) =>
  [account.name, accountMark(account, accounts)].filter(Boolean).join(' · ');

const activeAccountOf = (accounts: readonly BrokerAccount[], brokerId: string) =>
  accounts.find(({ broker, status }) => broker === brokerId && status === 'active');

/** What the button of an invitation in an answer does. */
export function guideBindPlan(
  brokerId: string | null | undefined,
  catalog: Catalog,
  accounts: readonly BrokerAccount[],
): GuideBindPlan {
  const broker = catalog?.find(({ id, authFlow }) => id === brokerId && authFlow === 'oauth');
  if (!broker || activeAccountOf(accounts, broker.id)) return { kind: 'panel' };
  const reauth = accounts.some((account) => account.broker === broker.id && isExpired(account));
  return { kind: 'auth', broker, reauth };
}

export const brokerShortName = ({ id, name }: Pick<BrokerDefinition, 'id' | 'name'>) => BROKER_BY_ID[id]?.name ?? name;

/** The name that an invitation shows as connected already. */
export function guideBoundName(
  accounts: readonly BrokerAccount[],
  resolved?: BrokerAccount | null,
  brokerId?: string | null,
): string | undefined {
  if (brokerId) return activeAccountOf(accounts, brokerId)?.name;
  return resolved && !isPaperMoney(resolved) && resolved.status === 'active' ? resolved.name : undefined;
}
