import { useCallback } from 'react';
import useSWR from 'swr';

import { useLocaleStore } from '@/i18n/localeStore';
import { useAuthStore } from '@/session/authStore';

import { markHomeAutoRefreshSource } from '../autoRefresh';
import { useHomeAutoRefresh } from '../useHomeAutoRefresh';
import { type FeedCard, fetchFeedCards } from './feedCards';

export const FEED_CARDS_CACHE_KEY = '/hot-card/feed-cards';
export const FEED_CARDS_STALE_TIME_MS = 60_000;

const SOURCE_ID = 'feed-cards';
const NO_CARDS: FeedCard[] = [];

/** The daily cards of the signed-in person. A failure stands beside the last list; `reload` never fails. */
export function useFeedCards() {
  const userId = useAuthStore((state) => state.userId);
  const locale = useLocaleStore((state) => state.locale);
  const enabled = Boolean(userId);
  const { data, error, isValidating, mutate } = useSWR<FeedCard[], unknown>(
    enabled ? [FEED_CARDS_CACHE_KEY, userId, locale] : null,
    fetchFeedCards,
    {
      fallbackData: NO_CARDS,
      revalidateOnFocus: false,
      onSuccess: () => markHomeAutoRefreshSource(SOURCE_ID, userId, locale),
    },
  );

  const reload = useCallback(async () => {
    if (userId && (await mutate())) markHomeAutoRefreshSource(SOURCE_ID, userId, locale);
  }, [mutate, userId, locale]);
  useHomeAutoRefresh(reload, SOURCE_ID, { enabled, staleTimeMs: FEED_CARDS_STALE_TIME_MS, refreshOnFocus: true });

  const cards = data ?? NO_CARDS;
  return { cards, enabled, error, isLoading: enabled && isValidating && cards.length === 0 && !error, reload };
}
