import { useCallback } from 'react';
import useSWR from 'swr';

import { markHomeAutoRefreshSource } from '@/home/autoRefresh';
import { useHomeAutoRefresh } from '@/home/useHomeAutoRefresh';
import { useLocaleStore } from '@/i18n/localeStore';
import { useAuthStore } from '@/session/authStore';

import { fetchHotCardRecommendations, type HotCard } from './hotCards';

export const HOT_CARDS_CACHE_KEY = '/hot-card/recommendations';
export const HOT_CARDS_STALE_TIME_MS = 60_000;

const SOURCE_ID = 'hot-cards';
const NO_CARDS: HotCard[] = [];

/** The hot cards of the signed-in person. A failure keeps the last list; without one, it counts as still loading. */
export function useHotCards() {
  const userId = useAuthStore((state) => state.userId);
  const locale = useLocaleStore((state) => state.locale);
  const enabled = Boolean(userId);
  const { data, error, isLoading, mutate } = useSWR<HotCard[], unknown>(
    enabled ? [HOT_CARDS_CACHE_KEY, userId, locale] : null,
    fetchHotCardRecommendations,
    {
      fallbackData: NO_CARDS,
      revalidateOnFocus: false,
      onSuccess: () => markHomeAutoRefreshSource(SOURCE_ID, userId, locale),
    },
  );

  const reload = useCallback(async () => {
    if (userId && (await mutate())) markHomeAutoRefreshSource(SOURCE_ID, userId, locale);
  }, [mutate, userId, locale]);
  useHomeAutoRefresh(reload, SOURCE_ID, { enabled, staleTimeMs: HOT_CARDS_STALE_TIME_MS, refreshOnFocus: true });

  const cards = data ?? NO_CARDS;
  return { cards, enabled, isLoading: enabled && (isLoading || (Boolean(error) && cards.length === 0)), reload };
}
