import { type BrokerAccount, type BrokerCatalogEntry, findAccount, isExpired } from './brokers';
import { hidesAmountsByDefault } from './slots';

export interface BrokerFields {
  accounts: BrokerAccount[];
  /** What home and new chats use. */
  defaultAccountId: string | null;
  /** Account ids by chat id; a new chat has its draft id. */
  chatAccounts: Record<string, string>;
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
  catalog: null,
  everBound: false,
  hasReauth: false,
  loaded: false,
  listed: false,
  syncing: false,
  hideAmounts: undefined,
};

export const selectAccounts = ({ accounts }: BrokerFields) => accounts;
export const selectHideAmounts = ({ hideAmounts }: BrokerFields) => hideAmounts ?? hidesAmountsByDefault();
export const hasBoundBroker = ({ accounts }: BrokerFields) => accounts.some(({ mode }) => mode === 'live');
export const hasExpired = ({ accounts }: BrokerFields) => accounts.some(isExpired);

export const chatAccountId = ({ chatAccounts, defaultAccountId }: BrokerFields, chatKey?: string | null) =>
  (chatKey && chatAccounts[chatKey]) || defaultAccountId;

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
