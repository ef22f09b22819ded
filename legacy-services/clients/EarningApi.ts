/*
 * Turns earning operations into HTTP requests under the gateway's base address and hands back the
 * promise of the reply. A method fills its ids and filters into a path and passes it to `get`,
 * `post` or `call`, and the first two end in `call`, where the base address is put in front.
 * Nothing here looks at the reply's `code` or catches a failed request, so the caller must do
 * both.
 */
import { GatewayApi, type Id, type Value } from './GatewayApi';

/**
 * Reading an order, changing its rolling and cancelling it share this address, so the HTTP method
 * alone tells them apart. User 7 and order 9 give `/portfolio/api/products/users/7/orders/9`.
 */
const orderPath = (userId: Id, orderId: Id) => `/portfolio/api/products/users/${userId}/orders/${orderId}`;

/** The earnings calendar, earn products with their orders, fund subscriptions and the Pennaro cash box. */
export class EarningApi extends GatewayApi {
  getEarningCalendar(calendar: Value) {
    return this.get(`/ticker/financial/report/api/report/${calendar}`);
  }

  getOptionEarnProducts() {
    return this.get('/ticker/api/products');
  }

  getOwnedOptionEarnProducts(userId: Id, productType = 'fund') {
    return this.get(`/portfolio/api/products/${productType}/users/${userId}/orders`);
  }

  getEarnHistoryProfit(userId: Id) {
    return this.get(`/portfolio/api/products/users/${userId}/aggregate`);
  }

  addEarnOptionOrder(userId: Id, data: object, nonce: string) {
    return this.post(`/portfolio/api/products/users/${userId}/orders`, data, { headers: { nonce } });
  }

  /**
   * Sends the same PATCH and body as `changeFundRolling`, but without a `nonce` header.
   */
  updateAutoOrder(userId: Id, orderId: Id, rolling: boolean) {
    return this.call('PATCH', orderPath(userId, orderId), { data: { rolling } });
  }

  getEarnOrderDetail(userId: Id, orderId: Id) {
    return this.get(orderPath(userId, orderId));
  }

  cancelEarnOrder(userId: Id, orderId: Id) {
    return this.call('DELETE', orderPath(userId, orderId));
  }

  getEarnProductDetail(productId: Id) {
    return this.get(`/ticker/api/products/${productId}`);
  }

  getSymbolOrder(userId: Id, symbol: string) {
    return this.get(`/portfolio/api/products/fund/symbols/${symbol}/users/${userId}`);
  }

  /**
   * Resolves to the whole reply of `getSymbolOrder`, not to a boolean, so the caller has to look
   * into `data` for an order.
   */
  checkoutProductHasOrder(userId: Id, symbol: string) {
    return this.getSymbolOrder(userId, symbol);
  }

  getFerrixs() {
    return this.get('/ticker/api/v2/options/ferrixs');
  }

  getMoneyRatio() {
    return this.get('/portfolio/api/pennaro');
  }

  getPennaro(userId: Id, currency: string) {
    return this.get(`/portfolio/api/users/${userId}/currencies/${currency}/assets`);
  }

  /**
   * Asks for one page of at most 100 and takes no cursor, so there is no way to ask for a later
   * page here.
   */
  getFundList() {
    return this.get('/ticker/api/products?underlyingSymbol=morgan_fund&limit=100');
  }

  getWealthList(underlyingSymbol: string) {
    return this.get(`/ticker/api/products?underlyingSymbol=${underlyingSymbol}`);
  }

  createFundSubscribe(data: object) {
    return this.post('/portfolio/api/fundOrders', data);
  }

  changeFundRolling(userId: Id, orderId: Id, rolling: boolean, nonce: string) {
    return this.call('PATCH', orderPath(userId, orderId), { data: { rolling }, headers: { nonce } });
  }

  getFundSubscribeDetail(orderId: Id) {
    return this.get(`/portfolio/api/fundOrders/${orderId}`);
  }

  getFundOrderDetail(userId: Id, orderId: Id) {
    return this.getEarnOrderDetail(userId, orderId);
  }

  postVote(reportId: Id, put: Value) {
    return this.post('/ticker/api/financial/report/votes', { reportId, put });
  }
}
