import { useHomeSource } from '../useHomeSource';
import { fetchFeedCards } from './feedCards';

export const FEED_CARDS_CACHE_KEY = '/hot-card/feed-cards';
export const FEED_CARDS_STALE_TIME_MS = 60_000;

/** The daily cards of the signed-in person. Without any, each request counts as loading unless a failure is held. */
export function useFeedCards() {
  const { cards, enabled, reload, request } = useHomeSource({
    sourceId: 'feed-cards',
    cacheKey: FEED_CARDS_CACHE_KEY,
    staleTimeMs: FEED_CARDS_STALE_TIME_MS,
    fetchCards: fetchFeedCards,
  });
  const { error, isValidating } = request;
  return { cards, enabled, error, isLoading: enabled && isValidating && cards.length === 0 && !error, reload };
}
