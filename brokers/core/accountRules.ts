import { type BrokerAccount, isExpired, PAPER_ACCOUNT_ID } from './brokers';

export const PAPER_ID = PAPER_ACCOUNT_ID;
export const QUINTARA_ID = 'quintara:live';

type Accounts = readonly BrokerAccount[];

/** The account that is wanted while neither a chat nor the default names one. */
export const initialAccountId = (isQuintaraLive: boolean) => (isQuintaraLive ? QUINTARA_ID : PAPER_ID);

/** The accounts that the brief on home can be made from. */
export function briefAccounts(accounts: Accounts) {
  const all = accounts.filter(({ mode, broker }) => mode === 'live' && broker !== 'paper');
  return { active: all.filter((account) => !isExpired(account)), all };
}

export const showBriefSwitcher = (accounts: Accounts) => briefAccounts(accounts).all.length > 1;

interface BriefMenuRow {
  account: BrokerAccount;
  checked: boolean;
  expired: boolean;
}

export function briefMenuRows(accounts: Accounts, selectedId?: string | null): BriefMenuRow[] {
  const { active, all } = briefAccounts(accounts);
  return [
    ...active.map((account) => ({ account, checked: account.account_id === selectedId, expired: false })),
    ...all.filter(isExpired).map((account) => ({ account, checked: false, expired: true })),
  ];
}

export const briefSwitchToastKey = (effective?: string) =>
  effective === 'today' ? 'brief.toastToday' : 'brief.toastTomorrow';

interface ChipModeInput {
  ready: boolean;
  scope: 'home' | 'chat';
  promoDismissed: boolean;
  bound: boolean;
}

export function resolveChipMode({ ready, scope, promoDismissed, bound }: ChipModeInput) {
  if (!ready) return 'loading';
  if (scope === 'home' && !promoDismissed) return 'promo';
  return bound ? 'bound' : 'unbound';
}

/** The current account first; the built-in paper account last, also when it is the current one. */
export function orderPanelAccounts(accounts: Accounts, currentId?: string | null): string[] {
  const ids = accounts.map(({ account_id }) => account_id);
  const others = ids.filter((id) => id !== PAPER_ID);
  return [
    ...others.filter((id) => id === currentId),
    ...others.filter((id) => id !== currentId),
    ...ids.filter((id) => id === PAPER_ID),
  ];
}

export const boundBrokerIds = (accounts: Accounts) =>
  new Set(accounts.map(({ broker }) => broker).filter((broker) => broker !== 'paper'));
