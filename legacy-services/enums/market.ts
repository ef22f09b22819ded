/**
 * Names the codes for market data, products, instruments and trading permissions, which other code
 * compares or sends by value.
 */
export enum PublishTime {
  PRE_MARKET = 1,
  AFTER_HOURS = 2,
}

export enum EarningCalendarType {
  WEEK = 'WEEK',
  RECENT = 'RECENT',
}

export enum ProductStatus {
  IPO = 0,
  LOCKED = 1,
  CLEARING = 2,
  CLEARED = 3,
}

/**
 * Shares the numbers 1 to 3 with ProductStatus, but 0 means something else and only an order can
 * be canceled.
 */
export enum ProductOrderStatus {
  APPLIED = 0,
  LOCKED = 1,
  CLEARING = 2,
  CLEARED = 3,
  CANCELED = 4,
}

export enum Instrument {
  UNKNOWN = 0,
  STOCK = 1,
  OPTION = 2,
  FUTURE = 3,
  FOREX = 4,
  CRYPTO = 5,
  FX_CONVERSION = 6,
  CFD = 7,
  QV_PENNARO = 8,
}

export enum AppModuleTags {
  HK_STOCK = 2,
  US_STOCK = 3,
  US_ETF_LIST = 9,
  HK_ETF_LIST = 10,
}

export enum GetTickerOptionsV2ParamsSort {
  UNKNOWN = 0,
  TRADE_PRICE = 1,
  CHANGE_PERCENT = 2,
  VOLUME = 3,
  LEVERAGE_RATIO = 4,
  WIN_RATE = 5,
  STRIKE_PRICE = 6,
  OPEN_INTEREST = 7,
  DELTA = 8,
  GAMMA = 9,
  VEGA = 10,
  RHO = 11,
  IV = 12,
  BREAKEVEN = 13,
  EXPIRY_DATE = 14,
}

/**
 * These are separate values, not bits to combine: LONG_SHORT is 4, not a sum of others.
 */
export enum Permission {
  UNAVAILABLE = 0,
  QUOTE_ONLY = 1,
  CLOSE_ONLY = 2,
  LONG_ONLY = 3,
  LONG_SHORT = 4,
}

export enum StockType {
  COMMON = 0,
  ETF = 1,
}

/**
 * Compare by equality, as canTradeInGrey does: of these, only 2 and 4 allow grey market trading,
 * and 3 does not although it is larger than 2.
 */
export enum IpoPermission {
  UNAVAILABLE = 0,
  GREY_MARKET_QUOTE_ONLY = 1,
  GREY_MARKET_TRADING_ONLY = 2,
  IPO_SUBSCRIPTION_ONLY = 3,
  ALL_SUPPORT = 4,
}

export enum TradePermission {
  TRADE_BULL_BEAR = 3,
  TRADE_OPTION = 4,
}
