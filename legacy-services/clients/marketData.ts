/*
 * Reads market data through the gateway under two contracts. In `StockApi` most reads pass through
 * `dataOr`, which unwraps `data` from a reply with code 200 and otherwise logs and gives null or
 * an empty list. The other classes return the full reply and let failures reach the caller. The
 * same lookup can exist in both forms, as `getLatestTick` does, so swapping one class for another
 * changes both the result and the error handling.
 */
import { pathSegment } from '@/service/api/pathSegment';

import { andCursor, type Cursor, dataOr, GatewayApi, type Id, type Value } from './GatewayApi';

/** Market data of one symbol. Apart from the search, a failure gives an empty result. */
export class StockApi extends GatewayApi {
  /**
   * `encodeURI` leaves commas and slashes alone, so a list such as `AAPL,MSFT` stays readable in
   * the path. It runs inside the callback, so even a text that it cannot encode ends in the
   * fallback instead of a throw.
   */
  getTickers(symbols: string) {
    return dataOr([], 'Failed to get tickers:', () => this.get(`/ticker/api/tickers/${encodeURI(symbols)}`));
  }

  getOption(symbol: string) {
    return dataOr(null, 'Failed to get option:', () => this.get(`/ticker/api/options/${encodeURI(symbol)}`));
  }

  /**
   * A symbol with a slash spans two path segments here: `BRK/B` gives `ticks/BRK/B/latest`.
   */
  getLatestTick(symbol: string, market: Value) {
    return dataOr(null, 'Failed to get latest tick:', () =>
      this.get(`/ticker/api/markets/${market}/ticks/${encodeURI(symbol)}/latest`),
    );
  }

  fetchQuote(market: Value, symbol: string) {
    return dataOr(null, 'Failed to get quote:', () => this.get(`/_api/markets/${market}/quotes/${encodeURI(symbol)}`));
  }

  checkFerrixProducts(symbol: string) {
    return dataOr(null, 'Failed to check Ferrix products:', () =>
      this.get(`/ticker/api/options/ferrix/${encodeURI(symbol)}`),
    );
  }

  async searchTick(keyword: string) {
    // An empty keyword bypasses `pathSegment` and leaves the address ending in `search/`.
    return this.get(`/ticker/api/search/${keyword && pathSegment(keyword)}`);
  }

  fetchPosition(symbol: string, userId: Id) {
    return dataOr(null, 'Failed to get position:', () =>
      this.get(`/portfolio/api/users/${userId}/symbols/${encodeURI(symbol)}/position`),
    );
  }
}

/** Tickers, option chains, profiles, charts, trading hours and listings. */
export class TickerApi extends GatewayApi {
  getOptionsV2(data: object, limit = 30, cursor?: Cursor) {
    return this.post(`/ticker/api/v2/options?limit=${limit}${andCursor(cursor)}`, data);
  }

  getOptionsStrikePriceV2(data: object) {
    return this.post('/ticker/api/v2/options/strikePrice', data);
  }

  getOptionsExpireDatesV2(symbol: string) {
    return this.get(`/ticker/api/v2/options/expireDates?symbol=${symbol}`);
  }

  /**
   * Escapes the slash, unlike the method of the same name in `StockApi`: `BRK/B` gives
   * `ticks/BRK%2FB/latest`. Being `async`, it turns an error from `pathSegment` into a rejection.
   */
  async getLatestTick(symbol: string, market: Value) {
    return this.get(`/ticker/api/markets/${market}/ticks/${pathSegment(symbol)}/latest`);
  }

  getProfile(symbol: string) {
    return this.get(`/ticker/api/profile/${symbol}`);
  }

  getOption(symbol: string, language = 'en') {
    return this.get(`/ticker/api/options/${symbol}`, { headers: { language } });
  }

  /**
   * The arguments run opposite to the path: key `AAPL`, group `US` and span `1d` give
   * `chart/US/AAPL?span=1d`.
   */
  getChart(key: string, group: Value, span: Value) {
    return this.get(`/ticker/api/chart/${group}/${key}?span=${span}`);
  }

  getTradingHours(scope = 'all') {
    return this.get(`/ticker/api/tradingHours/${scope}`);
  }

  async getIPOInfo(symbol: string) {
    return this.get(`/ticker/api/ipo/${pathSegment(symbol)}`);
  }
}

/** A page of options; all further fields filter it. */
interface OptionsPage {
  limit: number;
  cursor?: Cursor;
  /**
   * Fields beyond the named ones end up in the request body, so a misspelt name passes the type
   * check and is sent as a filter.
   */
  [filter: string]: unknown;
}

/** Option lists, Ferrix quotes, expiry dates and strike ranges. */
export class OptionsApi extends GatewayApi {
  /**
   * Splits the page from the filters: `limit` and `cursor` go into the query, the rest into the
   * body. The cursor is inserted as it is, whereas `getSymbolFerrixs` encodes it.
   */
  getOptionList({ limit, cursor, ...filters }: OptionsPage) {
    return this.post(`/ticker/api/v2/options?limit=${limit}${andCursor(cursor)}`, filters);
  }

  async getSymbolFerrixs({ symbol, limit, cursor, ...filters }: OptionsPage & { symbol: string }) {
    // The `cursor &&` keeps a missing cursor from being encoded into the text `undefined`, which
    // `andCursor` would then append. A cursor `c+` becomes `c%2B`, since a bare plus can be read
    // as a space.
    const query = `limit=${limit}&needWeeklyQuote=false${andCursor(cursor && encodeURIComponent(cursor))}`;
    return this.post(`/ticker/api/v2/options/ferrixs/${pathSegment(symbol)}?${query}`, filters);
  }

  getExpireDateList(symbol: string) {
    return this.get(`/ticker/api/v2/options/expireDates?symbol=${encodeURIComponent(symbol)}`);
  }

  getStrikePriceRange(data: object) {
    return this.post('/ticker/api/v2/options/strikePrice', data);
  }

  getWithinBudgetParameters() {
    return this.get('/portfolio/api/templates/max/quantities');
  }
}

export class MarketStausApi extends GatewayApi {
  getMarketRules() {
    return this.get('/ticker/api/markets/subscriptions/rules');
  }
}

export class TradingSessionApi extends GatewayApi {
  fetchAllTradingHours() {
    return this.get('/ticker/api/tradingHours/all');
  }
}
