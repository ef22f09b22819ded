import type { BackTestHolding, OrderDetailResult as OrderReply } from '@/service/api/VeltaCardApi';

export interface Ticker {
  symbol: string;
  name?: string;
  logo?: string;
  market: string;
  currency?: string;
  /** 1 is a stock. */
  instrument?: number;
}

export interface LatestTick {
  /** As text it may carry a currency sign and thousands commas. */
  tradePrice?: number | string | null;
  changePercent?: number | string | null;
}

export interface OptionQuote {
  /** The yield is in percent. */
  optionInfo?: { yearYield?: number | null } | null;
}

/** Returns are fractions of 1. */
export interface BackTest {
  profitPercent: number;
  points: { start: number | string; profitPercent: number }[];
}

export interface OrderDetailRecord {
  symbol?: string;
  instrument?: number;
  companyName?: string;
  logoUrl?: string;
  orderStatus?: number;
  orderType?: number;
  side?: number;
  price?: number;
  /** The trigger price. */
  stop?: number;
  filledQuantity?: number;
  filledPrice?: number;
  /** The filled part, as the progress shows it. */
  lastQuantity?: number;
  quantity?: number;
  session?: number;
  validity?: number;
  /** "live" or "paper", where the service tells. */
  accountType?: string;
}

export type OrderDetailResult = OrderReply<OrderDetailRecord>;

export interface VoskStarMoment {
  type: number;
  openClose?: number;
  heavily?: boolean;
  fullClosing?: boolean;
  companyName?: string;
  symbol?: string;
}

export interface VoskStarUser {
  userId: string;
  name?: string;
  avatar?: string;
  /** In percent. */
  monthYieldRate?: number;
  userPrivacy?: { momentVisible?: boolean } | null;
  lastMoment?: VoskStarMoment | null;
}

type Maybe<T> = T | null | undefined;

/** The cards' only way to their data. No promise rejects: a failure gives the empty result. */
export interface CardApi {
  /** Takes the symbols joined with commas. */
  getTickers: (symbols: string) => Promise<Ticker[]>;
  getLatestTick: (symbol: string, market: string) => Promise<Maybe<LatestTick>>;
  getOption: (symbol: string) => Promise<Maybe<OptionQuote>>;
  getBackTest: (userId: string, strategyId: string, timeframe: string) => Promise<Maybe<BackTest>>;
  createBackTests: (userId: string, strategyId: string, details: readonly BackTestHolding[]) => Promise<boolean>;
  getOrderDetail: (orderId: string) => Promise<OrderDetailResult>;
  getVoskStarList: (userIds: string[]) => Promise<VoskStarUser[]>;
}

let installed: CardApi | undefined;

export function initCardApi(api: CardApi) {
  installed = api;
}

function cardApi(): CardApi {
  if (!installed) throw new Error('Card API 未初始化，请先调用 initCardApi。');
  return installed;
}

export const getTickers: CardApi['getTickers'] = (...args) => cardApi().getTickers(...args);
export const getLatestTick: CardApi['getLatestTick'] = (...args) => cardApi().getLatestTick(...args);
export const getOption: CardApi['getOption'] = (...args) => cardApi().getOption(...args);
export const getBackTest: CardApi['getBackTest'] = (...args) => cardApi().getBackTest(...args);
export const createBackTests: CardApi['createBackTests'] = (...args) => cardApi().createBackTests(...args);
export const getOrderDetail: CardApi['getOrderDetail'] = (...args) => cardApi().getOrderDetail(...args);
export const getVoskStarList: CardApi['getVoskStarList'] = (...args) => cardApi().getVoskStarList(...args);
