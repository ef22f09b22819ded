import { textOrDigits } from '@/service/utils/unknownValues';

import type { LatestTick } from '../cardApi';
import type { Translate } from '../context';
import { getOptionInfoFromSymbol, isFerrix, parseFerrixSymbol, parseOptionSymbol } from '../optionSymbols';
import { priceText } from '../writtenNumbers';

export const STOCK_INSTRUMENT = 1;

export type ChangeTone = 'ferrix' | 'neutral' | 'up' | 'down';
type MaybeNumber = number | null | undefined;

/** The caption of an instrument that is no stock. One without a strike, such as a fund, goes by its symbol. */
export function productCaption(symbol: string, t: Translate): string {
  if (Number.isNaN(getOptionInfoFromSymbol(symbol).strikePrice)) return symbol;
  return isFerrix(symbol) ? parseFerrixSymbol(symbol, t) : parseOptionSymbol(symbol, t);
}

/** The service sends the number 0 for an unknown change, and the text "0" for a real one. */
export function readChangePercent(change: LatestTick['changePercent']): number | undefined {
  return change && Number.isFinite(Number(change)) ? Number(change) : undefined;
}

export function formatChangePercent(value: MaybeNumber): string {
  if (value === undefined || value === null) return '--';
  return `${value >= 0 ? '+' : ''}${value.toFixed(2)}%`;
}

export function getChangeTone(value: MaybeNumber, isFerrixSymbol = false): ChangeTone {
  if (isFerrixSymbol) return 'ferrix';
  if (value === undefined || value === null) return 'neutral';
  return value >= 0 ? 'up' : 'down';
}

/** The bare price, whatever its currency; empty where the name shows in its place. */
export function formatSymbolPriceLine(
  tradePrice: LatestTick['tradePrice'],
  _currency?: string,
  isFerrixSymbol = false,
): string {
  const written = textOrDigits(tradePrice);
  if (isFerrixSymbol || !written) return '';
  const amount = written.trim().replace(/^(HK\$|¥|\$)\s*/, '');
  const price = Number(amount.replaceAll(',', ''));
  return Number.isFinite(price) ? priceText(price) : amount;
}

/** A name that is too long for an order card gives way to the symbol. */
export function resolveCardDisplayName(name: string | null | undefined, symbol: string, isChinese = false): string {
  if (!name) return '--';
  return name.length > (isChinese ? 6 : 12) ? symbol : name;
}
