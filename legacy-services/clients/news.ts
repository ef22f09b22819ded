/*
 * Offers news in three ways. `NewsApi` sends its request through the gateway client, `HotNewsApi`
 * holds its own base address and request function and sends everything through its private `get`,
 * and `FeedPathApi` sends nothing but describes feed addresses for callers that make the request
 * themselves.
 */
import { pathSegment } from '@/service/api/pathSegment';
import { withQuery } from '@/service/api/queries';
import { type AppEnv, getApiUrl } from '@/service/appEnv';
import type { ApiRequest } from '@/service/requestTypes';

import { andCursor, type Cursor, endpoint, GatewayApi, type Id, type Value } from './GatewayApi';

export class NewsApi extends GatewayApi {
  getDailyReportLatest() {
    return this.get('/news/api/report/daily/latest');
  }
}

interface ArticlesQuery {
  locale: string;
  limit?: number | null;
  offset?: number | null;
  symbols?: string;
  news_type?: Value;
}

/** Public articles and digests. `locale` is the service's own word for a language. */
export class HotNewsApi {
  constructor(
    readonly baseUrl: string,
    readonly request: ApiRequest,
  ) {}

  getArticlesList({ locale, limit, offset, symbols, news_type }: ArticlesQuery) {
    // Empty texts become undefined, which keeps them out of the address. `limit` and `offset` are
    // passed on untouched, so a limit of 0 survives: locale `en` with limit 0 and empty symbols
    // gives `?locale=en&limit=0`.
    const filters = { symbols: symbols || undefined, news_type: news_type || undefined };
    return this.get(withQuery('/articles', { locale, limit, offset, ...filters }));
  }

  async getArticleDetail(articleId: Id, locale: string) {
    return this.get(`/articles/${pathSegment(articleId)}?locale=${locale}`);
  }

  async getBySymbol(symbol: string, { locale, limit }: Pick<ArticlesQuery, 'locale' | 'limit'>) {
    return this.get(withQuery(`/by-symbol/${pathSegment(symbol)}`, { locale, limit }));
  }

  getDigest(locale: string) {
    return this.get(`/digest?locale=${locale}`);
  }

  async getDigestByDate(date: string, locale: string) {
    return this.get(`/digest/${pathSegment(date)}?locale=${locale}`);
  }

  private get(path: string) {
    return this.request({ method: 'GET', url: `${this.baseUrl}/public/news${path}` });
  }
}

/** The news feed that everybody sees, which the service keeps under user 0. */
export class FeedPathApi {
  readonly baseUrl: string;

  /**
   * Needs no request function, because `endpoint` reads nothing but `baseUrl` from the client.
   */
  constructor(env: AppEnv) {
    this.baseUrl = getApiUrl(env);
  }

  getFeeds() {
    return endpoint(
      this,
      'GET',
      (limit: number, cursor?: Cursor) => `/news/api/users/0/feeds?limit=${limit}${andCursor(cursor)}`,
    );
  }

  getFeed() {
    return endpoint(this, 'GET', (feedId: Id) => `/news/api/users/0/feeds/${feedId}`);
  }
}

/**
 * Both names stand for the same class, so a change to one is a change to the other.
 */
export { FeedPathApi as FeedApi };
