// Options and the products built on them travel as one text of fixed layout:
// "AAPL  260117C00150500|OSUSL" is underlying, expiry, call or put, strike in thousandths, product suffix.

import { isAfterNewYork } from '@/service/utils/dates';

import type { Translate } from './context';

const OPTION_LENGTH = 27;
const KIND_POSITION = 12;
const PRODUCT_MARK = '|OS';

/** Simplified Chinese, traditional Chinese, English. */
const FERRIX_WORDS = ['费瑞克斯', '費瑞克斯', 'Ferrix'];

interface OptionInfo {
  isPut: boolean;
  strikePrice: number;
  /** YYMMDD */
  expiryDate: string;
}

export const isPutOption = (symbol: string) => symbol.length >= OPTION_LENGTH && symbol[KIND_POSITION] === 'P';
export const isCallOption = (symbol: string) => symbol.length >= OPTION_LENGTH && symbol[KIND_POSITION] === 'C';
export const isOption = (symbol: string) => isPutOption(symbol) || isCallOption(symbol);
export const isFerrix = (symbol: string) => symbol.includes(PRODUCT_MARK) && symbol.endsWith('S');
export const isBearBullProduct = (symbol: string) => symbol.includes(PRODUCT_MARK) && symbol.endsWith('L');
export const isHk = (symbol: string) => symbol.toUpperCase().includes('.HK');

export const getOptionInfoFromSymbol = (symbol: string): OptionInfo => ({
  isPut: isPutOption(symbol),
  strikePrice: Number(`${symbol.slice(13, 18)}.${symbol.slice(18, 21)}`),
  expiryDate: symbol.slice(6, 12),
});

/** YY/MM/DD */
const withSlashes = (date: string) => `${date.slice(0, 2)}/${date.slice(2, 4)}/${date.slice(4, 6)}`;

function expiryCaption(expiryDate: string): string {
  const isThisYear = `20${expiryDate.slice(0, 2)}` === String(new Date().getFullYear());
  return withSlashes(expiryDate).slice(isThisYear ? 3 : 0);
}

/** "Over 150 · 01/17" */
export function parseOptionSymbol(symbol: string, t: Translate): string {
  const { isPut, strikePrice, expiryDate } = getOptionInfoFromSymbol(symbol);
  return `${t(isPut ? 'card.below' : 'card.over')} ${strikePrice} · ${expiryCaption(expiryDate)}`;
}

/** "Buy at 150 · 01/17" */
export function parseFerrixSymbol(symbol: string, t: Translate): string {
  const { strikePrice, expiryDate } = getOptionInfoFromSymbol(symbol);
  return `${t('card.buy_at', { value: strikePrice })} · ${expiryCaption(expiryDate)}`;
}

/** "CALL 260117 150" for a bear/bull product; every other option has a minus sign in front. */
export function getOptionNewSymbol(symbol: string): string {
  const { isPut, strikePrice, expiryDate } = getOptionInfoFromSymbol(symbol);
  return `${isBearBullProduct(symbol) ? '' : '-'}${isPut ? 'PUT' : 'CALL'} ${expiryDate} ${strikePrice}`;
}

export function optionIsExpired(symbol: string): boolean {
  return isAfterNewYork(`20${withSlashes(getOptionInfoFromSymbol(symbol).expiryDate)} 16:00:00`);
}

/** A product name that ends with the Ferrix word shows the word under which the app sells the product. */
export function parseName({ name, t }: { name?: string; t: Translate }): string | undefined {
  if (!name) return name;
  return FERRIX_WORDS.reduce(
    (text, word) => (text.endsWith(word) ? text.replace(word, t('card.trovana')) : text),
    name,
  );
}
