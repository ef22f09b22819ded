/*
 * Reads assets, positions, pending orders and currency data, one GET for each method. Nothing is
 * caught or reshaped here, so callers get whatever the inherited get returns. Some addresses occur
 * more than once, such as a user's assets in two classes, so a changed path has to be changed in
 * each place.
 */
import { GatewayApi, type Id, type Value } from './GatewayApi';

/**
 * Shared by getUserSymbolPosition and getPositionBySymbol, which therefore send the same request.
 */
const positionPath = (userId: Id, symbol: string) =>
  `/portfolio/api/users/${userId}/symbols/${encodeURI(symbol)}/position`;

export class PortfolioApi extends GatewayApi {
  getAssetEarningYieldChart(type: Value) {
    return this.get(`/portfolio/api/asset/earningYield/chart?type=${type}`);
  }

  /**
   * An empty or zero id counts as absent, and then the address carries no query at all.
   */
  getTemplatesMaxQuantities(templateId?: Id) {
    return this.get(`/portfolio/api/templates/max/quantities${templateId ? `?templateId=${templateId}` : ''}`);
  }

  getUsersAssets(userId: Id) {
    return this.get(`/portfolio/api/users/${userId}/assets`);
  }

  getUserSymbolPosition(userId: Id, symbol: string) {
    return this.get(positionPath(userId, symbol));
  }

  /**
   * Asks the same address as PendingOrdersApi, but gives normal orders alone, unmerged.
   */
  getSymbolPendingOrders(symbol: string) {
    return this.get(`/portfolio/api/symbols/${encodeURI(symbol)}/orders/pending`);
  }

  getSymbolPendingAlgoOrders(symbol: string) {
    return this.get(`/portfolio/api/symbols/${encodeURI(symbol)}/algoOrders/pending`);
  }
}

export class PositionApi extends GatewayApi {
  getPositionLists(userId: Id) {
    return this.get(`/portfolio/api/users/${userId}/positions`);
  }

  getPositionBySymbol(userId: Id, symbol: string) {
    return this.get(positionPath(userId, symbol));
  }

  getEarnPositionLists(userId: Id) {
    return this.get(`/portfolio/api/products/users/${userId}/positions`);
  }
}

/** Assets by currency, exchange rates and the Pennaro cash box. */
export class AssetsApi extends GatewayApi {
  getUserAssets(userId: Id) {
    return this.get(`/portfolio/api/users/${userId}/assets`);
  }

  getCurrencyAssets(userId: Id, currency: string) {
    return this.get(`/portfolio/api/users/${userId}/currencies/${currency}/assets`);
  }

  /**
   * The resourceId header repeats the path without its leading slash.
   */
  getExchangeCurrencies() {
    return this.get('/portfolio/api/currencies', { headers: { resourceId: 'portfolio/api/currencies' } });
  }

  pennaroAmount(currency?: string | null) {
    return this.get('/portfolio/api/pennaro', { params: { currency } });
  }

  getAssetsGuideTips() {
    return this.get('/configuration/api/entrances');
  }

  /**
   * The codes are joined without a separator and their order matters: USD and HKD ask for USDHKD,
   * the reverse for HKDUSD.
   */
  getCurrencyExchangeRate(firstCurrency: string, secondCurrency: string) {
    return this.get(`/portfolio/api/currencies/${firstCurrency}${secondCurrency}`);
  }
}
