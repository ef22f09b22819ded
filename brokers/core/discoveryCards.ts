import { isRecord, parseJsonRecord, textOf, trimmedText } from '@/service/utils/unknownValues';

import { textOrNumber } from './wireValues';

/** What stood out in an account. */
export interface DiscoveryCard {
  kind: 'cash' | 'focus' | 'alert' | 'review' | 'live';
  typeLabel?: string;
  title: string;
  tickers: { symbol: string }[];
  /** May hold "{name}", for the name by which the person is called. */
  body: string;
  question: string;
  askLabel?: string;
  card_id: string;
  delay_note?: string;
}

/** A fraction of 1, as a number or as decimal text; the empty text where it is unknown. */
type Ratio = number | string;

export interface HoldingsStats {
  position_count: number;
  largest?: { symbol: string; weight: Ratio };
  cash_ratio: Ratio;
}

/** One reading of an account's holdings. "reading" and "slow" are not the end of it. */
export interface HoldingsRead {
  discovery_id: string;
  account_id: string;
  status: 'reading' | 'slow' | 'ok' | 'cash_only' | 'fail';
  /** 2 and more for a repeated reading. */
  attempt: number;
  stats?: HoldingsStats;
  card?: DiscoveryCard;
}

const ratio = (value: unknown): Ratio => (typeof value === 'number' ? value : textOf(value));
const firstEntry = (value: unknown) => (isRecord(value) ? Object.entries(value)[0] : undefined);

function cardKind({ card_form, tag }: Record<string, unknown>): DiscoveryCard['kind'] {
  if (card_form === 'cash') return 'cash';
  if (tag === 'daily_report_card') return 'focus';
  if (card_form === 'alert_card') return 'alert';
  return card_form === 'review_card' ? 'review' : 'live';
}

/** Reads a card record of the feed or of a discovery. */
export function toDiscoveryCard(record: Record<string, unknown>): DiscoveryCard {
  const [askLabel, question] = firstEntry(record.ask_prompt) ?? [];
  const symbols: unknown[] = Array.isArray(record.symbol) ? record.symbol : [];
  return {
    kind: cardKind(record),
    typeLabel: trimmedText(record.card_type) || undefined,
    title: textOf(record.title),
    tickers: symbols.filter((symbol) => typeof symbol === 'string').map((symbol) => ({ symbol })),
    body: textOf(record.content),
    question: textOf(question),
    askLabel,
    card_id: textOf(record.card_id),
    delay_note: typeof record.delay_note === 'string' ? record.delay_note : undefined,
  };
}

function toHoldingsStats({ position_count, largest, cash_ratio }: Record<string, unknown>): HoldingsStats {
  return {
    position_count: Number(position_count) || 0,
    largest: isRecord(largest) ? { symbol: textOf(largest.symbol), weight: ratio(largest.weight) } : undefined,
    cash_ratio: ratio(cash_ratio),
  };
}

function readStatus({ state, result }: Record<string, unknown>): HoldingsRead['status'] {
  if (state === 'reading' || state === 'slow') return state;
  return result === 'cash_only' || result === 'ok' ? result : 'fail';
}

export function toHoldingsRead(record: Record<string, unknown>): HoldingsRead {
  const { summary, card } = record;
  return {
    discovery_id: textOrNumber(record.discovery_id),
    account_id: textOf(record.account_id),
    status: readStatus(record),
    attempt: Number(record.attempt) || 1,
    stats: isRecord(summary) ? toHoldingsStats(summary) : undefined,
    card: isRecord(card) ? toDiscoveryCard(card) : undefined,
  };
}

/** Reads the finished discovery that an answer carries as a card; nothing for any other text. */
export function discoveryFromMessage(params: string): HoldingsRead | undefined {
  const { discovery_id, result, summary, card } = parseJsonRecord(params.trim()) ?? {};
  if (!discovery_id || !textOrNumber(discovery_id)) return undefined;
  return {
    discovery_id: textOrNumber(discovery_id),
    account_id: isRecord(card) ? textOf(card.account_id) : '',
    status: result === 'cash_only' ? 'cash_only' : 'ok',
    attempt: 1,
    stats: isRecord(summary) ? toHoldingsStats(summary) : undefined,
    // In answers the question may stand among the actions.
    card: isRecord(card)
      ? toDiscoveryCard({ ...card, ask_prompt: firstEntry(card.ask_prompt) ? card.ask_prompt : card.actions })
      : undefined,
  };
}
