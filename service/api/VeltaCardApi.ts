/*
 * Turns arguments found in answer texts into requests and the replies into plain values. Most
 * methods pass a path builder to `read`, which makes the call and reduces every failure to null;
 * the list methods then turn that into an empty array. `getOrderDetail` calls `request` itself,
 * because it must tell an order whose account has changed from an ordinary failure.
 */
import type { AppEnv } from '../appEnv';
import type { ApiCall, ApiEnvelope, ApiRequest } from '../requestTypes';
import { BaseApi } from './BaseApi';
import { pathSegment } from './pathSegment';

/** The order belongs to a brokerage account that is no longer linked. */
export const ORDER_ACCOUNT_CHANGED_CODE = 1600006;

export type OrderDetailResult<T = unknown> =
  { status: 'ok'; order: T } | { status: 'unavailable'; message?: string } | { status: 'failed' };

export interface BackTestHolding {
  symbol: string;
  percentage: number;
}

/** Symbols keep their commas and slashes, but cannot leave their place in the path. */
function symbolPath(symbols: string): string {
  // Whole parts are compared, so `BRK.B` passes while `../orders` throws. URL parsing would
  // resolve such a part and lead the call to another endpoint.
  if (symbols.split('/').some((part) => part === '.' || part === '..')) throw new Error('not a symbol');
  // `encodeURI` leaves `?` and `#` alone, and either would end the path; `A B?#` becomes
  // `A%20B%3F%23`.
  return encodeURI(symbols).replace(/[?#]/g, encodeURIComponent);
}

/**
 * The data behind the answer cards. Its arguments come from the text of answers. No method rejects:
 * a card without data shows its own empty state.
 */
export class VeltaCardApi extends BaseApi {
  constructor(env: AppEnv, request: ApiRequest) {
    super(env, request, true);
  }

  async getTickers<T = unknown>(symbols: string): Promise<T[]> {
    const tickers = await this.read<T[]>(() => `/bot/ticker/api/tickers/${symbolPath(symbols)}`);
    // The type argument is not checked at run time, so a payload of another shape is dropped here.
    return Array.isArray(tickers) ? tickers : [];
  }

  getLatestTick<T = unknown>(symbol: string, market: string | number): Promise<T | null> {
    return this.read(() => `/bot/ticker/api/markets/${pathSegment(market)}/ticks/${symbolPath(symbol)}/latest`);
  }

  getOption<T = unknown>(symbol: string): Promise<T | null> {
    return this.read(() => `/bot/ticker/api/options/${symbolPath(symbol)}`);
  }

  getBackTest<T = unknown>(userId: string | number, testId: string | number, timeframe: string): Promise<T | null> {
    return this.read(
      () => `${backTestsPath(userId)}/${pathSegment(testId)}?timeframe=${encodeURIComponent(timeframe)}`,
    );
  }

  async createBackTests(userId: string | number, testId: string | number, holdings: readonly BackTestHolding[]) {
    // The service's name for `percentage` is `weight`; the number is not rescaled.
    const symbols = holdings.map(({ symbol, percentage }) => ({ symbol, weight: percentage }));
    const data = { userId, testId, symbols };
    return Boolean(await this.read(() => backTestsPath(userId), { method: 'POST', data }));
  }

  async getOrderDetail<T = unknown>(orderId: string | number): Promise<OrderDetailResult<T>> {
    try {
      const { code, data, message } = await this.request<ApiEnvelope<T>>({
        method: 'GET',
        url: `${this.baseUrl}/bot/portfolio/api/orders/${pathSegment(orderId)}`,
        expectedErrorCodes: [ORDER_ACCOUNT_CHANGED_CODE],
      });
      // A code of 200 without data is a failure too. An empty message is treated as absent.
      return code === 200 && data ? { status: 'ok', order: data } : withoutOrder(code, message || undefined);
    } catch (error) {
      // Anything can be rejected with, even null, which could not be destructured without the
      // fallback.
      const { code, message } = (error ?? {}) as { code?: unknown; message?: unknown };
      return withoutOrder(code, message);
    }
  }

  async getVoskStarList<T extends { userId?: unknown }>(
    userIds: readonly (string | number)[],
  ): Promise<(T & { userId: string })[]> {
    const users = await this.read<T[]>(() => {
      const query = userIds.map((id) => `userIds=${encodeURIComponent(id)}`).join('&');
      return `/bot/social/api/voskStar/list?${query}`;
    });
    // Empty entries go first, since reading `userId` from null would throw outside the `try` of
    // `read`. Ids become text: 7 turns into `'7'`.
    return Array.isArray(users) ? users.filter(Boolean).map((user) => ({ ...user, userId: String(user.userId) })) : [];
  }

  /** The payload of a successful reply; null for a refused address, another code and every failure. */
  private async read<T>(path: () => string, call?: Partial<ApiCall>): Promise<T | null> {
    try {
      // `path` is a function so that a refused argument throws inside this `try` and gives null,
      // with no request sent.
      const url = `${this.baseUrl}${path()}`;
      // `call` is spread last, so that `createBackTests` can replace GET with POST.
      const { code, data } = await this.request<ApiEnvelope<T>>({ method: 'GET', url, ...call });
      return code === 200 ? data : null;
    } catch {
      return null;
    }
  }
}

const backTestsPath = (userId: string | number) => `/bot/strategy/api/users/${pathSegment(userId)}/backTests`;

function withoutOrder(code: unknown, message: unknown): OrderDetailResult<never> {
  // `Number` lets the code match as `1600006` or `'1600006'`; a missing code becomes NaN and
  // fails.
  if (Number(code) !== ORDER_ACCOUNT_CHANGED_CODE) return { status: 'failed' };
  return typeof message === 'string' ? { status: 'unavailable', message } : { status: 'unavailable' };
}
