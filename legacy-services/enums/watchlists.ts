/**
 * Names the codes for the origin of a watchlist, feed tags and asset tips; the origins jump from 6
 * to 1001.
 */
export enum WatchListCreateByType {
  CREATED_BY_SYSTEM_ALL_INTERESTED = 1,
  CREATED_BY_SYSTEM_OWNED_COMPANIES = 2,
  CREATED_BY_USER = 3,
  CREATED_BY_FOLLOW = 4,
  CREATED_BY_INDICATOR = 5,
  CREATED_BY_OPERATION = 6,
  CREATED_BY_FIELD = 1001,
  CREATED_WATCHLIST_SETTING = 1002,
}

export enum FeedTagType {
  UNKNOWN = 0,
  STOCK = 1,
  OPTION = 2,
  ferrix = 3,
  VIP = 4,
}

export enum FeedTagCategory {
  MARK_UP = 1,
  MARK_DOWN = 2,
}

export enum AssetGuideTipsType {
  TYPE_ASSETS = 10,
  TYPE_MINE = 11,
  TYPE_ROLL = 12,
}
