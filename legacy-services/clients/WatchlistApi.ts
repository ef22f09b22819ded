/*
 * Serves two kinds of callers: some methods return an `endpoint` descriptor for callers that send
 * the request themselves, the others send it at once. Of the latter, `getMyWatchLists` and
 * `getWatchListSymbols` go through `getOrNull`, which logs a failure and gives null, while the
 * rest hand on the reply or the rejection.
 */
import { pathSegment } from '@/service/api/pathSegment';
import type { AppEnv } from '@/service/appEnv';
import type { ApiRequest } from '@/service/requestTypes';

import { andCursor, type Cursor, endpoint, envelopeOrNull, GatewayApi, type Id, type Value } from './GatewayApi';

const symbolsPath = (watchlistId: Id) => `/watchlist/api/watchlist/${watchlistId}/symbols`;
const sortedSymbolsPath = (watchlistId: Id, sort: Value) => `${symbolsPath(watchlistId)}?sort=${sort}`;

const NO_REQUEST_TEXT = 'Request instance is not initialized';
/**
 * Rejects instead of throwing, so a method such as `adjustWatchList`, which is not `async`, still
 * fails through its promise. It is one shared constant because `getOrNull` recognises it by
 * identity.
 */
const noRequest: ApiRequest = () => Promise.reject(new Error(NO_REQUEST_TEXT));

/** Watch lists and their symbols. Built without a request function, it still describes its paths. */
export class WatchlistApi extends GatewayApi {
  constructor(env: AppEnv, request?: ApiRequest | null, useProductBase = false) {
    super(env, request ?? noRequest, useProductBase);
  }

  getWatchlistDetail() {
    return endpoint(this, 'GET', (watchlistId: Id) => `/watchlist/api/watchlist/${watchlistId}`);
  }

  getStockListInWatchlist() {
    return endpoint(this, 'GET', sortedSymbolsPath);
  }

  getTickerChart() {
    return endpoint(this, 'GET', (group: Value, key: string) => `/ticker/api/chart/${group}/${key}?span=1month`);
  }

  getModuleWatchlist() {
    return endpoint(this, 'GET', (tagId: Id) => `/portal/api/page/watchlists?tagId=${tagId}`);
  }

  getWatchlistAggregation() {
    return endpoint(
      this,
      'GET',
      (moduleId: Id) => `/portal/api/page/watchlists/aggregation?moduleId=${moduleId}&limit=100`,
    );
  }

  /**
   * The cursor is left out when it is empty, null or undefined, which asks for the first page.
   */
  getMyWatchLists(sort: Value, type: Value, limit = 1000, cursor?: Cursor) {
    const query = `sort=${sort}&type=${type}&limit=${limit}${andCursor(cursor)}`;
    return this.getOrNull('Failed to get mywatchlist:', `/watchlist/api/v2/watchlist?${query}`);
  }

  getWatchListSymbols(watchlistId: Id, sort: Value) {
    return this.getOrNull('Failed to get watchlist symbols:', sortedSymbolsPath(watchlistId, sort));
  }

  adjustWatchList(watchlistId: Id, data: object) {
    const path = symbolsPath(watchlistId);
    // The `resourceId` header is the path without its leading slash: list 3 gives
    // `watchlist/api/watchlist/3/symbols`. Both come from one variable, so they cannot drift
    // apart.
    return this.post(path, data, { headers: { resourceId: path.slice(1) } });
  }

  getAuthoredSymbols() {
    return this.get('/watchlist/api/watchlist/authoredSymbols');
  }

  getHotSearch() {
    return this.get('/watchlist/api/hot/search');
  }

  async searchWatchlist(keyword: string) {
    // An empty keyword skips `pathSegment` and leaves the address ending in `search/`.
    return this.get(`/watchlist/api/search/${keyword && pathSegment(keyword)}`);
  }

  /** A missing request function is the builder's mistake, and must not pass for a failed read. */
  private async getOrNull(failureText: string, path: string) {
    // This has to come before `envelopeOrNull`, which would catch the rejection of `noRequest`,
    // log it and give null.
    if (this.request === noRequest) throw new Error(NO_REQUEST_TEXT);
    return envelopeOrNull(failureText, () => this.get(path));
  }
}
