/** What a person did, as the brokerage's social service tells it. */
export enum MomentType {
  UNKNOWN = 0,
  SELF_BUY = 1,
  SELF_SELL = 2,
  COPY_BUY = 3,
  COPY_SELL = 4,
  FOLLOW_SYMBOL = 5,
  FOLLOW_USER = 6,
  FOLLOW_WATCHLIST = 7,
  COPY_WATCHLIST = 8,
  AUTO_COPY = 9,
}

/** Whether a trade opens a position or closes one. */
export enum OpenClose {
  UNKNOWN = 0,
  OPEN = 1,
  CLOSE = 2,
  OPEN_CLOSE = 3,
}
