/*
 * Decides from an IPO's times and permission whether grey market trading, its label or its quote
 * applies, and turns loose words into a stance. Most time checks read the clock themselves;
 * shouldUseGreyQuote also accepts a moment. Stance words are trimmed and lowercased before they
 * are compared.
 */
import { trimmedText } from '@/service/utils/unknownValues';

import { IpoPermission } from './enums/market';

/** When a new stock trades ahead of its listing. Times are milliseconds since the epoch. */
export interface GreyMarketWindow {
  ipoPermission?: IpoPermission | null;
  /** The older flag; it counts only where the permission is absent. */
  greyMarketTrading?: boolean;
  greyMarketTradingStartTime: number;
  greyMarketTradingEndTime: number;
  listingTime: number;
}

/**
 * The start counts and the end does not, so adjoining windows never overlap.
 */
const isBetween = (start: number, time: number, end: number) => start <= time && time < end;

export const canTradeInGrey = (permission: IpoPermission) =>
  permission === IpoPermission.GREY_MARKET_TRADING_ONLY || permission === IpoPermission.ALL_SUPPORT;

/**
 * A permission that is present wins even over a true flag. The test names null and undefined
 * because UNAVAILABLE is 0 and must not fall through to the flag.
 */
export const isGreyMarketSupported = ({ ipoPermission, greyMarketTrading = false }: Partial<GreyMarketWindow>) =>
  ipoPermission === undefined || ipoPermission === null ? greyMarketTrading : canTradeInGrey(ipoPermission);

export const isGreyMarketActive = (ipo: GreyMarketWindow) =>
  isGreyMarketSupported(ipo) && isBetween(ipo.greyMarketTradingStartTime, Date.now(), ipo.greyMarketTradingEndTime);

/**
 * Runs on until the listing, past the end of trading. With times 10, 20 and 30, the label still
 * shows at 25 while isGreyMarketActive is already false.
 */
export const isLabelShow = (ipo: GreyMarketWindow) =>
  isGreyMarketSupported(ipo) && isBetween(ipo.greyMarketTradingStartTime, Date.now(), ipo.listingTime);

export const isListed = ({ listingTime }: GreyMarketWindow) => Date.now() >= listingTime;

export const isBeforeGreyMarket = (ipo: GreyMarketWindow) =>
  isGreyMarketSupported(ipo) && Date.now() < ipo.greyMarketTradingStartTime;

/** The grey market's last quote stands until the listing, whatever the permission. */
export function shouldUseGreyQuote(
  ipo: Omit<GreyMarketWindow, 'listingTime'> & { listingTime?: number },
  at = Date.now(),
) {
  const { greyMarketTradingStartTime: start, greyMarketTradingEndTime: end, listingTime } = ipo;
  // Without a listing time nothing tells how long the last quote stands, so it stops with the
  // trading window.
  if (typeof listingTime !== 'number') return isBetween(start, at, end);
  // With times 10, 20 and 30 this holds from 10 up to but not including 30. A listing before the
  // window's end cuts it short.
  return at < listingTime && (isBetween(start, at, end) || at >= end);
}

export type VeltaStance = 'bullish' | 'bearish' | 'neutral';

const wordOf = (value: unknown) => trimmedText(value).toLowerCase();

export function normalizeVeltaStance(value: unknown): VeltaStance {
  const word = wordOf(value);
  return word === 'bullish' || word === 'bearish' ? word : 'neutral';
}

export function veltaImpactToStance(impact: unknown): VeltaStance {
  const word = wordOf(impact);
  if (word === 'positive') return 'bullish';
  return word === 'negative' ? 'bearish' : 'neutral';
}

export function stanceForSymbolFromStocksToWatch(
  symbol: string,
  stocks?: readonly { symbol: string; impact: string }[] | null,
): VeltaStance | null {
  const wanted = wordOf(symbol);
  // A blank symbol becomes an empty word and skips the search, so it can't match an entry whose
  // own symbol is blank.
  const entry = wanted && stocks?.find((stock) => wordOf(stock.symbol) === wanted);
  // Null means the symbol isn't in the list; a listed one with an unrecognised impact gives
  // neutral.
  return entry ? veltaImpactToStance(entry.impact) : null;
}

export const isCopyV1 = (task: { version: number }) => task.version === 1;
