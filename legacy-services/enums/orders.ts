/**
 * Names the codes for orders, their states and sides, the order list tabs, position changes and
 * account types. Numbers are written out because the listing order does not follow them.
 */
export enum OrderTypeFull {
  MARKET_ORDER = 0,
  LIMIT_ORDER = 1,
  STOP_ORDER = 2,
  STOP_LIMIT_ORDER = 3,
  TRAILING_STOP_AMOUNT_ORDER = 4,
  TRAILING_STOP_PERCENT_ORDER = 5,
  TWAP_ORDER = 10,
  LIMIT_IF_TOUCHED_ORDER = 6,
}

export enum OrderSide {
  BUY = 0,
  SELL = 1,
}

export enum OrderStatusFull {
  ORDER_SUBMITTED = 0,
  ORDER_PARTIALLY_FILLED = 1,
  ORDER_FILLED = 2,
  ORDER_CANCELLING = 3,
  ORDER_PARTIALLY_CANCELLED = 4,
  ORDER_CANCELLED = 5,
  ORDER_SUBMIT_FAILED = 6,
  ORDER_ERROR = 7,
  ORDER_EXPIRED = 8,
  ORDER_CANCEL_FAILED = 9,
  ORDER_UNDEFINED = 15,
}

/**
 * Not interchangeable with OrderStatusFull: 2 is CLEARING here but ORDER_FILLED there.
 */
export enum EarnOrderStatus {
  APPLIED = 0,
  LOCKED = 1,
  CLEARING = 2,
  CLEARED = 3,
  CANCELED = 4,
}

/**
 * The tab numbers aren't consecutive, and a name may differ from its key, as FX_CONVERSION has
 * 'fund'. The const assertion keeps each number and name as a literal type.
 */
export const OrderTypeTab = {
  ALL: { tab: 0, name: 'all' },
  US_STOCKS: { tab: 1, name: 'us_stock' },
  BULL_BEAR: { tab: 2, name: 'bull_bear' },
  FERRIX: { tab: 3, name: 'ferrix' },
  HK_STOCKS: { tab: 4, name: 'hk_stock' },
  EARN: { tab: 5, name: 'earn' },
  COPY_RECORDS: { tab: 127, name: 'copy_records' },
  FX_CONVERSION: { tab: 128, name: 'fund' },
  TWAP: { tab: 129, name: 'twap' },
  AUTO_TRADE: { tab: 7, name: 'auto_trade' },
} as const;

export enum PositionChangeType {
  UNKNOWN = 0,
  TRADE_EXECUTION = 1,
  OPTION_EXERCISE = 2,
  TRADE_MATCH_REVISE = 3,
  SPLIT = 4,
  CHANGE = 5,
}

export enum AccountType {
  ACCOUNT_TYPE_UNKNOWN = 0,
  ACCOUNT_TYPE_CASH = 1,
  ACCOUNT_TYPE_MARGIN = 2,
}
