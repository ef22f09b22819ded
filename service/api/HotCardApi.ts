/*
 * Fetches recommendations and feed cards, and records a vote on one recommendation. The product
 * given to the constructor picks the base address for all of these calls: exactly `velta`, the
 * default, selects one, and other text the other.
 */
import type { AppEnv } from '../appEnv';
import type { ApiRequest } from '../requestTypes';
import { BaseApi } from './BaseApi';
import { pathSegment } from './pathSegment';
import { withQuery } from './queries';

/** Trading ideas, the votes on them, and the daily cards of the home screen. */
export class HotCardApi extends BaseApi {
  constructor(env: AppEnv, request: ApiRequest, product = 'velta') {
    super(env, request, product === 'velta');
  }

  getRecommendations(
    { systemTime }: { systemTime?: string } = {},
    { headers }: { headers?: Record<string, string> } = {},
  ) {
    return this.request({
      method: 'GET',
      url: withQuery(`${this.baseUrl}/bot/api/hot-card/recommendations`, { systemTime: systemTime || undefined }),
      headers,
    });
  }

  getFeedCards() {
    return this.request({ method: 'GET', url: `${this.baseUrl}/bot/api/hot-card/feed-cards` });
  }

  /**
   * The id is encoded because it is free text; `action` can go in as it is, being one of three
   * plain words.
   */
  async updateFeedback(feedId: string, action: 'agree' | 'disagree' | 'neutral') {
    const url = `${this.baseUrl}/bot/api/hot-card/recommendations/${pathSegment(feedId)}?action=${action}`;
    return this.request({ method: 'PUT', url });
  }
}
