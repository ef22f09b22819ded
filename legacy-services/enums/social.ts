/**
 * Names the codes for following, sharing, copying and surveys, along with the words for filtering
 * and sorting strategies.
 */
export enum FollowType {
  UNKNOWN = 0,
  UNFOLLOWED = 1,
  FOLLOWED = 2,
  INTERRELATED = 3,
}

export enum ReleaseStatus {
  CLOSE = 0,
  OPEN = 1,
  ASK_EVERY_TIME = 2,
}

export enum MomentStatus {
  DELETE = 0,
  PUBLIC = 1,
  SELF = 2,
  BAN = 3,
  PENDING = 4,
}

/**
 * STOPING has a higher number than COMPLETED, so a comparison by size does not tell how far a task
 * has come.
 */
export enum CopyTaskStatus {
  PENDING = 0,
  OUTGOING = 1,
  COMPLETED = 2,
  STOPING = 3,
}

/**
 * Numbering starts at 1, so no member is falsy, unlike PENDING in CopyTaskStatus.
 */
export enum CopyTaskType {
  COPY_STOCK_LIST = 1,
  AUTO_COPY_TASK = 2,
}

export enum AiStrategyFilterEnum {
  ALL = 'ALL',
  TOP_PICKS = 'TOP_PICKS',
  FAVORITE = 'FAVORITE',
}

/**
 * Each value equals its key. String enums have no reverse entries, so the spread below copies just
 * these pairs; numeric members would add their numbers as keys.
 */
export enum AiStrategySortEnum {
  CREATE_TIME = 'CREATE_TIME',
  TRADING_AMOUNT = 'TRADING_AMOUNT',
  COPY_TRADERS = 'COPY_TRADERS',
  FOLLOWERS = 'FOLLOWERS',
  WEEKLY_YIELD_RATE = 'WEEKLY_YIELD_RATE',
  MONTHLY_YIELD_RATE = 'MONTHLY_YIELD_RATE',
  YEARLY_YIELD_RATE = 'YEARLY_YIELD_RATE',
  WEEKLY_BACK_TEST_PROFIT_PERCENT = 'WEEKLY_BACK_TEST_PROFIT_PERCENT',
  MONTHLY_BACK_TEST_PROFIT_PERCENT = 'MONTHLY_BACK_TEST_PROFIT_PERCENT',
  THREE_MONTH_BACK_TEST_PROFIT_PERCENT = 'THREE_MONTH_BACK_TEST_PROFIT_PERCENT',
  YEARLY_BACK_TEST_PROFIT_PERCENT = 'YEARLY_BACK_TEST_PROFIT_PERCENT',
  FIVE_YEAR_BACK_TEST_PROFIT_PERCENT = 'FIVE_YEAR_BACK_TEST_PROFIT_PERCENT',
}

/** The same words as a plain record. */
export const AiStrategySortEnumString: Record<string, string> = { ...AiStrategySortEnum };

export enum LoyaltyType {
  POINTS = 0,
  COUPON = 1,
}

export enum SurveyType {
  VELTA_KNOW_USER = 20,
}
