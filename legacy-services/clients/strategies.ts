/*
 * Reaches strategies, back-tests and star traders in two ways. The classes derived from GatewayApi
 * send requests themselves, and all but AiStrategyV2Api supply a fallback for failures.
 * AiStrategyPathApi instead pairs an HTTP verb with a path function and returns what endpoint
 * makes of them. The path builders at the top serve both ways, so a change there reaches both.
 */
import { type AppEnv, getApiUrl } from '@/service/appEnv';

import { andCursor, type Cursor, dataOr, endpoint, GatewayApi, guarded, type Id, type Value } from './GatewayApi';

/**
 * The defaults apply to undefined only. Filter ALL with sort FOLLOWERS gives
 * filter=ALL&sort=FOLLOWERS&asc=true&limit=10, followed by whatever andCursor adds.
 */
const strategiesPath = (filter: Value, sort: Value, asc = true, limit = 10, cursor?: Cursor) =>
  `/social/api/strategies?filter=${filter}&sort=${sort}&asc=${asc}&limit=${limit}${andCursor(cursor)}`;
const backTestsPath = (userId: Id) => `/strategy/api/users/${userId}/backTests`;
/**
 * User 7, test 42 and timeframe 1 give /strategy/api/users/7/backTests/42?timeframe=1.
 */
const backTestPath = (userId: Id, testId: Id, timeframe: Value) =>
  `${backTestsPath(userId)}/${testId}?timeframe=${timeframe}`;

/** Star traders. A failure gives an empty result. */
export class VoskStarApi extends GatewayApi {
  getVoskStar(userId: Id) {
    return dataOr(null, 'Failed to get star trader:', () => this.get(`/social/api/voskStar/${userId}`));
  }

  /**
   * Repeats the parameter for each id: 1 and 2 become userIds=1&userIds=2. An empty list still
   * sends the request, with nothing after the question mark.
   */
  getVoskStarList(userIds: readonly Id[]) {
    // The third argument copies each trader and turns its userId into text, so 12 becomes '12' and
    // ids compare alike whichever type the gateway sent.
    return guarded(
      'Failed to get star traders:',
      () => this.get(`/social/api/voskStar/list?${userIds.map((id) => `userIds=${id}`).join('&')}`),
      ({ data }) => (data as { userId: Id }[]).map((trader) => ({ ...trader, userId: String(trader.userId) })),
      [],
    );
  }
}

/** Where strategies, back-tests and copy trading are found. */
export class AiStrategyPathApi {
  readonly baseUrl: string;

  /**
   * The address is fixed at construction, so another environment needs another instance.
   */
  constructor(env: AppEnv) {
    this.baseUrl = getApiUrl(env);
  }

  /**
   * Takes no filter itself: filter, sort and the rest are the parameters of the path function
   * given to endpoint.
   */
  getAiStrategies() {
    return endpoint(this, 'GET', strategiesPath);
  }

  getUserStats() {
    return endpoint(this, 'GET', (userId: Id) => `/social/api/users/${userId}/stats`);
  }

  getEarningYieldsChart() {
    return endpoint(
      this,
      'GET',
      (userId: Id, type: Value) => `/social/api/earningYields/users/${userId}/chart?type=${type}`,
    );
  }

  getBackTests() {
    return endpoint(
      this,
      'GET',
      (userId: Id, timeframe: Value) => `/social/api/users/${userId}/backTests?timeframe=${timeframe}`,
    );
  }

  checkBackTestExists() {
    return endpoint(this, 'GET', (testId: Id) => `/social/api/users/backTests/${testId}/exists`);
  }

  createBackTest() {
    return endpoint(this, 'POST', backTestsPath);
  }

  getBackTest() {
    return endpoint(this, 'GET', backTestPath);
  }

  getTickers() {
    return endpoint(this, 'GET', (symbols: string) => `/ticker/api/tickers/${symbols}`);
  }

  getPortfolio() {
    return endpoint(this, 'GET', (userId: Id) => `/social/api/users/${userId}/portfolio`);
  }

  getCopyTradingPlans() {
    return endpoint(this, 'GET', (leaderId: Id) => `/social/api/leaders/${leaderId}/copyTradingPlans`);
  }

  getInspirations() {
    return endpoint(this, 'GET', (userId: Id) => `/social/api/users/${userId}/inspirations`);
  }
}

/**
 * A second name for the same class. AiStrategyV2Api is a separate one that sends its request
 * directly.
 */
export { AiStrategyPathApi as AiStrategyApi };

interface StrategiesQuery {
  filter: Value;
  sort: Value;
  asc?: boolean;
  limit?: number;
  cursor?: Cursor;
  locale?: string;
}

export class AiStrategyV2Api extends GatewayApi {
  /**
   * Omitted asc and limit arrive as undefined and so take the defaults of strategiesPath, true and
   * 10. An empty locale falls back to en, as a missing one does.
   */
  getAiStrategies({ filter, sort, asc, limit, cursor, locale }: StrategiesQuery) {
    return this.get(strategiesPath(filter, sort, asc, limit, cursor), { headers: { language: locale || 'en' } });
  }
}

/** Back-tests of an AI portfolio. Neither operation rejects. */
export class AiPortfolioApi extends GatewayApi {
  /**
   * The user and test ids travel in the body, the user id in the path as well. A failure yields
   * false.
   */
  createBackTests({ userId, testId, symbols }: { userId: Id; testId: Id; symbols: unknown }) {
    return dataOr(false, 'Failed to create back-test:', () =>
      this.post(backTestsPath(userId), { userId, testId, symbols }),
    );
  }

  getBackTest({ userId, testId, timeframe }: { userId: Id; testId: Id; timeframe: Value }) {
    return dataOr(null, 'Failed to get back-test:', () => this.get(backTestPath(userId, testId, timeframe)));
  }
}
