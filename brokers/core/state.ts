import { type BrokerAccount, type BrokerCatalogEntry, findAccount, isExpired } from './brokers';
import { hidesAmountsByDefault } from './slots';

/**
 * What is known may be old, or the person has changed it with an unknown result. While such a change hangs, what the
 * service tells is good enough for the screen, and for a question that can place no order.
 */
export type ChatDoubt = 'unconfirmed' | 'changed' | 'hanging';

export interface BrokerFields {
  accounts: BrokerAccount[];
  /** What home and new chats use. */
  defaultAccountId: string | null;
  /** Account ids by chat id; a new chat has its draft id. */
  chatAccounts: Record<string, string>;
  /** By chat id: the account as the service has named it for this chat. The list may lack it. */
  namedAccounts: Record<string, BrokerAccount>;
  /** By chat id: why its account has to be read again. */
  chatDoubts: Record<string, ChatDoubt>;
  /** The person has changed the accounts or the default, and what came of it is not known. */
  listInDoubt: boolean;
  catalog: BrokerCatalogEntry[] | null;
  everBound: boolean;
  hasReauth: boolean;
  /** A list has been asked for, whatever came of it. */
  loaded: boolean;
  /** The list belongs to the present sign-in. */
  listed: boolean;
  syncing: boolean;
  /** Grows whenever the brief on home may have changed. */
  version: number;
  /** Unset until the person has chosen. */
  hideAmounts?: boolean;
  /** The service has not taken that choice. */
  isEyeUnsaved: boolean;
  /** Unset until it has been read; null when there is no promo to show. */
  promoKey?: string | null;
}

export type SetBrokerFields = (
  change: Partial<BrokerFields> | ((state: BrokerFields) => Partial<BrokerFields>),
) => void;
export type GetBrokerFields = () => BrokerFields;

/** What starts afresh when somebody else signs in. */
export const PERSONAL_FIELDS: Omit<BrokerFields, 'version' | 'promoKey'> = {
  accounts: [],
  defaultAccountId: null,
  chatAccounts: {},
  namedAccounts: {},
  chatDoubts: {},
  listInDoubt: false,
  catalog: null,
  everBound: false,
  hasReauth: false,
  loaded: false,
  listed: false,
  syncing: false,
  hideAmounts: undefined,
  isEyeUnsaved: false,
};

export const selectAccounts = ({ accounts }: BrokerFields) => accounts;
export const selectHideAmounts = ({ hideAmounts }: BrokerFields) => hideAmounts ?? hidesAmountsByDefault();
export const hasBoundBroker = ({ accounts }: BrokerFields) => accounts.some(({ mode }) => mode === 'live');
export const hasExpired = ({ accounts }: BrokerFields) => accounts.some(isExpired);

export const chatAccountId = ({ chatAccounts, defaultAccountId }: BrokerFields, chatKey?: string | null) =>
  (chatKey && chatAccounts[chatKey]) || defaultAccountId;

/** The chat's own account, while it can be used or if the service has named it. */
export function accountOfChat({ accounts, chatAccounts, namedAccounts }: BrokerFields, chatKey: string) {
  const accountId = chatAccounts[chatKey];
  const listed = findAccount(accounts, accountId);
  if (listed && !isExpired(listed)) return listed;
  const named = namedAccounts[chatKey];
  return named && named.account_id === accountId ? (listed ?? named) : undefined;
}

/** The screen names the very account that the service uses for this chat. */
export const isChatAccountKnown = (state: BrokerFields, chatKey: string) =>
  ['hanging', undefined].includes(state.chatDoubts[chatKey]) && accountOfChat(state, chatKey) !== undefined;

export const needsFirstSync = ({ sync_state, total_equity }: BrokerAccount) => sync_state === 'never' || !total_equity;

/** The wanted account while it can be used, else the next best. */
export function resolveAccount(accounts: readonly BrokerAccount[], wantedId?: string | null) {
  const usable = accounts.filter((account) => !isExpired(account));
  return (
    findAccount(usable, wantedId) ??
    usable.find(({ broker }) => broker !== 'paper') ??
    accounts.find(({ broker }) => broker === 'paper') ??
    accounts[0]
  );
}

/** The account that a chat uses, or without one, home. */
export const resolveChatAccount = (state: BrokerFields, initialId: string, chatKey?: string | null) =>
  (chatKey && accountOfChat(state, chatKey)) ||
  resolveAccount(state.accounts, chatAccountId(state, chatKey) ?? initialId);
