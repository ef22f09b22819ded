/*
 * Fetches the recommended cards and turns untyped records into HotCard objects. A reply passes a
 * check of its code and data, then each record is mapped on its own. An id that is not text fails
 * the whole list, a blank id drops its card, and other unusable fields fall back to a default. The
 * joined ids serve as the list's identity, by which the deck knows whether to start over.
 */
import { createCardTranslator, type Translate } from '@/chat/cards/context';
import { parseFerrixSymbol, parseOptionSymbol } from '@/chat/cards/optionSymbols';
import { appTranslator } from '@/i18n/translator';
import { HotCardApi } from '@/service/api/HotCardApi';
import { getAppEnv } from '@/service/appEnv';
import { createApiRequest } from '@/service/request';
import { isUnauthorizedError } from '@/service/unauthorized';
import { isRecord, trimmedText } from '@/service/utils/unknownValues';
import { getAuthCredentials } from '@/session/credentials';

import { readReleaseTimeMs } from './releaseTime';

export type HotArtTheme = 'tech' | 'crypto' | 'energy' | 'fx' | 'macro';
export type HotCardVote = 'agree' | 'disagree';

/** One record as the service means to send it. */
export interface HotCardRecommendation {
  feed_id: string;
  newsId: string;
  title?: string;
  title_interactive?: string;
  news_category?: string;
  /**
   * The times may come under several names, so the whole record goes to readReleaseTimeMs.
   */
  releaseTime?: number | string;
  release_time?: number | string;
  effectiveTime?: number | string;
  effective_time?: number | string;
  content?: string;
  /** A change of 1.5 means 1.5 %. */
  tags?: { tagId: string; name: string; changePercent?: number }[];
  image?: string;
  action?: string;
}

export interface HotCardStock {
  symbol: string;
  /** What the chip shows in place of the symbol. */
  ticker: string;
  /**
   * Ready to show, with sign and percent, such as '+1.50%'; a dash when there is no number.
   */
  change: string;
  /**
   * Also true for no change and for an unknown one.
   */
  up: boolean;
}

export interface HotCard {
  id: string;
  /** Names the card in reports and links. */
  feedId: string;
  /**
   * The same value as id.
   */
  newsId: string;
  /**
   * In capitals, and a single space when there is no category.
   */
  tag: string;
  releaseTimeMs: number;
  /** The headline on the card. */
  title_interactive: string;
  /** The title in the question to the assistant. */
  title: string;
  body: string;
  stocks: HotCardStock[];
  artTheme: HotArtTheme;
  coverImageUrl?: string;
  userAction?: HotCardVote;
}

/** The first that fits the category wins. */
const ART_THEMES: [HotArtTheme, RegExp][] = [
  ['tech', /tech/i],
  ['crypto', /crypto/i],
  ['energy', /energy|oil/i],
  ['fx', /fx|forex|dollar/i],
];
/**
 * Option symbols pad the underlying to six characters: 'AAPL  990117C00150500|OSUSL' gives 'AAPL
 * ', trimmed to 'AAPL'.
 */
const UNDERLYING_LENGTH = 6;

const hotCardApi = new HotCardApi(getAppEnv(), createApiRequest({ skipErrorToast: true }), 'velta');
/**
 * The bind keeps t attached to its translator when it is called as a bare function.
 */
const translateCard = createCardTranslator(appTranslator.t.bind(appTranslator) as Translate);

/**
 * The suffix picks the parser for the caption. A symbol with neither suffix is shown as it is.
 */
function tickerOf(symbol: string): string {
  const underlying = symbol.slice(0, UNDERLYING_LENGTH).trim();
  if (symbol.includes('|OSUSS')) return `${underlying} ${parseFerrixSymbol(symbol, translateCard)}`;
  if (symbol.includes('|OSUSL')) return `${underlying} ${parseOptionSymbol(symbol, translateCard)}`;
  return symbol;
}

function readChange(percent: unknown): Pick<HotCardStock, 'change' | 'up'> {
  if (typeof percent !== 'number' || Number.isNaN(percent)) return { change: '—', up: true };
  const up = percent >= 0;
  // The size before rounding picks the decimals: 9.996 gives '+10.00%' and 10 gives '+10.0%'. The
  // sign is also taken before rounding, so -0.004 gives '-0.00%'.
  const size = Math.abs(percent);
  return { change: `${up ? '+' : '-'}${size.toFixed(size >= 10 ? 1 : 2)}%`, up };
}

/**
 * Anything but an array counts as no tags, and a tag without a usable id or name is left out
 * alone.
 */
function readStocks(tags: unknown): HotCardStock[] {
  return (Array.isArray(tags) ? tags : []).filter(isRecord).flatMap(({ tagId, name, changePercent }) => {
    const symbol = trimmedText(tagId);
    return symbol && trimmedText(name) ? { symbol, ticker: tickerOf(symbol), ...readChange(changePercent) } : [];
  });
}

/**
 * Tells a missing id, which throws, from a blank one, which comes back as an empty string for the
 * caller to drop.
 */
function readId(value: unknown): string {
  if (typeof value !== 'string') throw new Error('hot card without an id');
  return value.trim();
}

/** Null for a blank id. A record that lacks one is no hot card, and its list is not to be trusted. */
export function mapHotCardRecommendation(record: unknown): HotCard | null {
  if (!isRecord(record)) return null;
  const feedId = readId(record.feed_id);
  const id = readId(record.newsId);
  if (!feedId || !id) return null;
  // Not trimmed, so the tag keeps outer spaces. The art theme is matched on this same text and
  // becomes 'macro' when nothing fits.
  const category = typeof record.news_category === 'string' ? record.news_category : '';
  return {
    id,
    feedId,
    newsId: id,
    tag: category.toUpperCase() || ' ',
    releaseTimeMs: readReleaseTimeMs(record),
    title_interactive: trimmedText(record.title_interactive),
    title: trimmedText(record.title),
    body: trimmedText(record.content),
    stocks: readStocks(record.tags),
    artTheme: ART_THEMES.find(([, words]) => words.test(category))?.[0] ?? 'macro',
    coverImageUrl: trimmedText(record.image) || undefined,
    userAction: record.action === 'agree' || record.action === 'disagree' ? record.action : undefined,
  };
}

/**
 * Null becomes an empty array, which flatMap removes without disturbing the order. An error from
 * one record ends the whole mapping.
 */
export const mapHotCardRecommendations = (records: readonly unknown[]): HotCard[] =>
  records.flatMap((record) => mapHotCardRecommendation(record) ?? []);

/** Lists with the same identity hold the same cards in the same order, whatever has changed on them. */
export const hotCardListIdentity = (cards: readonly HotCard[]) => cards.map(({ id }) => id).join('|');

export async function fetchHotCardRecommendations(): Promise<HotCard[]> {
  // Stands before the try, so a call without a signed-in user throws without a warning in the log.
  if (!getAuthCredentials()?.userId) throw new Error('Cannot fetch hot card recommendations without auth credentials');
  try {
    const reply = await hotCardApi.getRecommendations({ systemTime: new Date().toISOString() });
    // A reply that is not a record becomes an empty one, whose missing code then fails the next
    // check with the general message.
    const { code, message, data } = isRecord(reply) ? reply : {};
    // Both 200 and 0 mean success, as numbers and not as text.
    if (code !== 200 && code !== 0) throw new Error(trimmedText(message) || 'Failed to fetch hot card recommendations');
    if (!Array.isArray(data)) throw new Error('Invalid hot card recommendations response');
    return mapHotCardRecommendations(data);
  } catch (error) {
    // An unauthorized error is not logged here, but like the others it still reaches the caller.
    if (!isUnauthorizedError(error)) console.warn('[hotCard] getRecommendations error', error);
    throw error;
  }
}
