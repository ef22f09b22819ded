/*
 * Sends one search request per page; an empty or null `cursor` is left out, which asks from the
 * start.
 */
import { BaseApi } from './BaseApi';
import { withQuery } from './queries';

export class SearchApi extends BaseApi {
  /** Finds messages in the person's chats. */
  searchVeltaModules(q: string, cursor?: string | null) {
    const url = withQuery(`${this.baseUrl}/bot/search/api/modules/velta`, { q, cursor: cursor || undefined });
    return this.request({ method: 'GET', url });
  }
}
