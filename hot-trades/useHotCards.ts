import { useHomeSource } from '@/home/useHomeSource';

import { fetchHotCardRecommendations } from './hotCards';

export const HOT_CARDS_CACHE_KEY = '/hot-card/recommendations';
export const HOT_CARDS_STALE_TIME_MS = 60_000;

/** The hot cards of the signed-in person. A failure keeps the last list; without one, it counts as still loading. */
export function useHotCards() {
  const { cards, enabled, reload, request } = useHomeSource({
    sourceId: 'hot-cards',
    cacheKey: HOT_CARDS_CACHE_KEY,
    staleTimeMs: HOT_CARDS_STALE_TIME_MS,
    fetchCards: fetchHotCardRecommendations,
  });
  const { error, isLoading } = request;
  return { cards, enabled, isLoading: enabled && (isLoading || (Boolean(error) && cards.length === 0)), reload };
}
