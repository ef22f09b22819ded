/*
 * Builds the addresses of the order endpoints and sends requests to them through helpers inherited
 * from GatewayApi. For a paged list, a query method turns filters, limit and cursor into a full
 * address beginning with baseUrl, and a fetch method hands such an address to getPage. The
 * single-order lookups go through dataOr with null as their fallback, while the placing methods
 * pass the caller's object on as the request body. Unfilled orders of a symbol come from two
 * endpoints, which one method asks together and merges into a single envelope.
 */
import { withQuery } from '@/service/api/queries';
import type { ApiEnvelope } from '@/service/requestTypes';

import { andCursor, type Cursor, dataOr, envelopeOrNull, GatewayApi, type Id, type Value } from './GatewayApi';

/**
 * No ampersand stands between the two parts, so andCursor has to bring its own whenever it adds a
 * cursor.
 */
const page = (limit: number, cursor: Cursor) => `limit=${limit}${andCursor(cursor)}`;

/** Orders of every kind. A paged list has a query, the address of one page, and a fetch that takes such an address. */
export class OrderApi extends GatewayApi {
  getOrderDetail(orderId: Id) {
    return dataOr(null, 'Failed to get order:', () => this.get(`/portfolio/api/orders/${orderId}`));
  }

  getTwapOrderDetail(orderId: Id) {
    return dataOr(null, 'Failed to get TWAP order:', () => this.get(`/portfolio/api/algoOrders/${orderId}`));
  }

  /**
   * Here limit stands before cursor, while getOrderList and the copy, earn and fund queries take
   * the cursor first. Check the order when passing these by position.
   */
  getOrderListQuery(userId: Id, tab: Value, filled: boolean, daysBeyond: boolean, limit = 30, cursor?: Cursor) {
    const query = `tab=${tab}&filled=${filled}&daysBeyond=${daysBeyond}&${page(limit, cursor)}`;
    return `${this.baseUrl}/portfolio/api/users/${userId}/orders?${query}`;
  }

  /**
   * The tab is accepted but left out of the address. It keeps the arguments in the same positions
   * as in getOrderListQuery, so either can be called with one argument list.
   */
  getTwapOrderListQuery(userId: Id, _tab: Value, filled: boolean, daysBeyond: boolean, limit = 30, cursor?: Cursor) {
    const query = `filled=${filled}&daysBeyond=${daysBeyond}&${page(limit, cursor)}`;
    return `${this.baseUrl}/portfolio/api/users/${userId}/algoOrders?${query}`;
  }

  getOrderList(userId: Id, tab: Value, filled = false, daysBeyond = false, cursor?: Cursor, limit = 30) {
    return this.getPage(this.getOrderListQuery(userId, tab, filled, daysBeyond, limit, cursor));
  }

  /**
   * Expects the complete address, baseUrl included, as getOrderListQuery returns it. Nothing is
   * added here, so an address from getTwapOrderListQuery fits too.
   */
  fetchOrderListInfinite(url: string) {
    return this.getPage(url);
  }

  getCopyOrderListQuery(userId: Id, completed: boolean, cursor?: Cursor, limit = 30) {
    const query = `completed=${completed}&${page(limit, cursor)}`;
    return `${this.baseUrl}/social/api/users/${userId}/working/copyTradingPlans?${query}`;
  }

  fetchCopyOrderListInfinite(url: string) {
    return this.getPage(url);
  }

  getCopyOrderLists(userId: Id, completed: boolean, cursor?: Cursor, limit = 30) {
    return this.getPage(this.getCopyOrderListQuery(userId, completed, cursor, limit));
  }

  getEarnOrderListQuery(userId: Id, filled: boolean, daysBeyond: boolean, cursor?: Cursor, limit = 30) {
    const query = `filled=${filled}&daysBeyond=${daysBeyond}&${page(limit, cursor)}`;
    return `${this.baseUrl}/portfolio/api/products/users/${userId}/orders?${query}`;
  }

  fetchEarnOrderListInfinite(url: string) {
    return this.getPage(url);
  }

  getEarnOrderLists(userId: Id, filled: boolean, daysBeyond: boolean, cursor?: Cursor, limit = 30) {
    return this.getPage(this.getEarnOrderListQuery(userId, filled, daysBeyond, cursor, limit));
  }

  /**
   * Failures are left to envelopeOrNull, whereas cancelOrder returns its call unwrapped, so
   * callers can't handle both alike.
   */
  cancelEarnOrder(userId: Id, orderId: Id) {
    return envelopeOrNull('Failed to cancel order:', () =>
      this.call('DELETE', `/portfolio/api/products/users/${userId}/orders/${orderId}`),
    );
  }

  getFundOrderListQuery(userId: Id, cursor?: Cursor, limit = 30) {
    return `${this.baseUrl}/portfolio/api/cash/users/${userId}?${page(limit, cursor)}`;
  }

  fetchFundOrderListInfinite(url: string) {
    return this.getPage(url);
  }

  getFundOrders(userId: Id, cursor?: Cursor, limit = 30) {
    return this.getPage(this.getFundOrderListQuery(userId, cursor, limit));
  }

  /**
   * The flag must match the kind of order: false deletes under orders, true under algoOrders, the
   * path that getTwapOrderDetail reads.
   */
  cancelOrder(orderId: Id, algo = false) {
    return this.call('DELETE', `/portfolio/api/${algo ? 'algoOrders' : 'orders'}/${orderId}`);
  }

  getOrderAttachments(userId: Id, orderId: Id) {
    return this.get(`/portfolio/api/users/${userId}/orders/${orderId}/attachments`);
  }

  placeNormalOrder(data: object) {
    return this.post('/portfolio/api/orders', data);
  }

  placeAlgoOrder(data: object) {
    return this.post('/portfolio/api/algoOrders', data);
  }

  placeOcoOrder(data: object) {
    return this.post('/portfolio/api/advancedOrders/oco/orders', data);
  }
}

export class OrderMakeApi extends GatewayApi {
  getMaxOrderableQuantity(userId: Id, symbol: string, price: Value, market: Value, side: Value, greyMarket?: boolean) {
    // False and a missing flag both become undefined, so greyMarket carries a value only when it
    // is true.
    const query = { symbol, market, price, side, greyMarket: greyMarket ? true : undefined };
    return this.get(withQuery(`/portfolio/api/users/${userId}/quantities`, query));
  }
}

/**
 * A missing data field becomes an empty list, without which spreading it in the merge would throw.
 */
const ordersOf = ({ data }: ApiEnvelope) => (data || []) as { createTime?: number }[];

/** The unfilled orders of one symbol. */
export class PendingOrdersApi extends GatewayApi {
  fetchUnfilledNormalOrders(symbol: string) {
    return this.get(`/portfolio/api/symbols/${encodeURI(symbol)}/orders/pending`);
  }

  fetchUnfilledAlgoOrders(symbol: string) {
    return this.get(`/portfolio/api/symbols/${encodeURI(symbol)}/algoOrders/pending`);
  }

  /** Both kinds in one list, the newest first. Never rejects. */
  async fetchAllUnfilledStockAndOptionOrdersCombined(symbol: string): Promise<ApiEnvelope> {
    try {
      // Both requests run at once. If either rejects, the other's answer is dropped and the catch
      // below replies with code -1.
      const [normal, algo] = await Promise.all([
        this.fetchUnfilledNormalOrders(symbol),
        this.fetchUnfilledAlgoOrders(symbol),
      ]);
      // A refusal by code is no exception: that envelope goes back unchanged. When both are
      // refused, the caller sees the one for normal orders.
      if (normal.code !== 200) return normal;
      if (algo.code !== 200) return algo;
      // A missing createTime counts as 0 and sinks to the end: times 5, none and 9 come out as 9,
      // 5, none. The sort is stable, so on equal times normal orders stay ahead of algo orders.
      const data = [...ordersOf(normal), ...ordersOf(algo)].sort((a, b) => (b.createTime ?? 0) - (a.createTime ?? 0));
      return { code: 200, message: 'Success', data };
    } catch (error) {
      const reason = (error instanceof Error && error.message) || 'An unknown error occurred';
      return { code: -1, message: `Failed to fetch combined unfilled orders: ${reason}`, data: [] };
    }
  }
}
