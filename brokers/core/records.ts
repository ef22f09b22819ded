/*
 * Turns the loose records of the service into the accounts, catalogue entries and brief that the
 * rest of the code works with. Each field is checked on its own, and an odd value becomes a
 * default or is left out instead of failing the record. A brief builds on the account conversion
 * and adds its cards only when it is ready.
 */
import { isRecord, recordsOf, textOf, textOrDigits } from '@/service/utils/unknownValues';

import {
  type BrokerAccess,
  type BrokerAccount,
  type BrokerCatalogEntry,
  getPaperAccountName,
  PAPER_ACCOUNT_ID,
  rememberBrokerLogo,
} from './brokers';
import { type DiscoveryCard, toDiscoveryCard } from './discoveryCards';
import { fields, optionalText, textOrNumber, type WireRecord } from './wireValues';

/** The holdings brief on home. */
export interface BriefInfo {
  /** "unbound", "expired", "pending" or "ready". */
  state: string;
  account_id?: string;
  account_name?: string;
  /** The account that the brief uses from the next one on. */
  next_account_id?: string;
  card?: DiscoveryCard;
  cards?: DiscoveryCard[];
  schedule_time?: string;
  expired_brokers?: { broker: string; name: string }[];
}

/**
 * An unknown or missing capability gives the lesser right, so nobody is offered trading by
 * mistake.
 */
const access = (capability: unknown): BrokerAccess => (capability === 'trade' ? 'trade' : 'read');

export function toBrokerAccount(record: WireRecord): BrokerAccount {
  // The built-in paper account is told by its id, not by its kind: another broker's account of
  // kind "paper" gets mode "paper" but keeps its own broker id and name.
  const isBuiltIn = record.account_id === PAPER_ACCOUNT_ID;
  const logo_url = optionalText(record.logo_url);
  const { day_pnl_ratio: ratio } = record;
  // Remembered as a side effect of reading, for linked brokers but not for the paper account.
  if (!isBuiltIn) rememberBrokerLogo(textOf(record.broker_id), logo_url);
  // Unknown texts fall to a fixed side: mode "live", status "active", currency "USD".
  // Disconnecting is allowed unless the service says false outright.
  return {
    account_id: textOf(record.account_id),
    broker: isBuiltIn ? 'paper' : textOf(record.broker_id),
    name: (isBuiltIn && getPaperAccountName()) || textOf(record.broker_name),
    nickname: isBuiltIn ? undefined : optionalText(record.nickname),
    account_no: optionalText(record.account_no_masked),
    mode: record.kind === 'paper' ? 'paper' : 'live',
    status: record.status === 'needs_reauth' ? 'needs_reauth' : 'active',
    access: access(record.capability),
    currency: textOf(record.currency) || 'USD',
    total_equity: textOrNumber(record.total_equity),
    day_pnl: textOrDigits(record.day_pnl),
    day_pnl_ratio: typeof ratio === 'number' || typeof ratio === 'string' ? ratio : undefined,
    as_of: textOf(record.synced_at),
    bound_at: textOrDigits(record.connected_at),
    logo_url,
    sync_state: textOf(record.sync_state),
    can_disconnect: record.can_disconnect !== false,
  };
}

export const toCatalogEntry = (record: WireRecord): BrokerCatalogEntry => ({
  id: textOf(record.broker_id),
  name: textOf(record.name),
  logoUrl: optionalText(record.logo_url),
  access: access(record.capability),
  authFlow: textOf(record.auth_flow),
  bound: record.bound === true,
});

/** A feed without a brief record is the plain daily cards. */
export function toBriefInfo(brief: unknown, cardRecords?: unknown): BriefInfo {
  const state = isRecord(brief) ? textOf(brief.state) : 'ready';
  // In the other states the cards are dropped even if the feed sends some, so a brief with state
  // "pending" has an empty list and no first card.
  const cards = state === 'ready' ? recordsOf(cardRecords).map(toDiscoveryCard) : [];
  if (!isRecord(brief)) return { state, card: cards[0], cards };
  const account = isRecord(brief.account) ? toBrokerAccount(brief.account) : undefined;
  return {
    state,
    account_id: account?.account_id,
    account_name: account?.name,
    next_account_id: optionalText(fields(brief.pending_switch).account_id),
    card: cards[0],
    cards,
    schedule_time: optionalText(fields(brief.schedule).time),
    expired_brokers: recordsOf(brief.expired_brokers).map(({ broker_id, name }) => ({
      broker: textOf(broker_id),
      name: textOf(name),
    })),
  };
}

/** Whether the daily cards under the brief must be read again. */
export const briefCardsChanged = (previous: BriefInfo | null | undefined, next: BriefInfo) =>
  !!previous && (previous.state !== next.state || (previous.account_id ?? '') !== (next.account_id ?? ''));
