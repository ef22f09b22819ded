import { useCallback, useEffect } from 'react';
import useSWR from 'swr';

import { getSkillCards } from '@/chat/engine/chatService';
import type { SkillCard } from '@/chat/engine/skillCards';
import { useLocaleStore } from '@/i18n/localeStore';
import { useAuthStore } from '@/session/authStore';
import { prefetchRemoteImages } from '@/shell/ui-kit/remoteImages';

import { markHomeAutoRefreshSource } from '../autoRefresh';
import { useHomeAutoRefresh } from '../useHomeAutoRefresh';
import { normalizeRemoteSkillCardIconUri } from './iconAddress';

export const SKILL_CARDS_CACHE_KEY = '/skill-cards';
export const SKILL_CARDS_STALE_TIME_MS = 300_000;

const SOURCE_ID = 'skill-cards';
const MOST_PREFETCHED_ICONS = 16;
const NO_CARDS: SkillCard[] = [];

/** The skills offered to the signed-in person. A failed load keeps the last ones; `reload` never fails. */
export function useSkillCards() {
  const userId = useAuthStore((state) => state.userId);
  const locale = useLocaleStore((state) => state.locale);
  const { data, isLoading, mutate } = useSWR(
    userId ? [SKILL_CARDS_CACHE_KEY, userId, locale] : null,
    () => getSkillCards(locale),
    {
      fallbackData: NO_CARDS,
      revalidateOnFocus: false,
      onSuccess: () => markHomeAutoRefreshSource(SOURCE_ID, userId, locale),
    },
  );

  const reload = useCallback(async () => {
    await mutate();
    markHomeAutoRefreshSource(SOURCE_ID, userId, locale);
  }, [mutate, userId, locale]);
  useHomeAutoRefresh(reload, SOURCE_ID, {
    enabled: Boolean(userId),
    staleTimeMs: SKILL_CARDS_STALE_TIME_MS,
    refreshOnFocus: true,
  });

  useEffect(() => {
    const addresses = data.map(({ icon }) => normalizeRemoteSkillCardIconUri(icon?.value));
    void prefetchRemoteImages(addresses, { limit: MOST_PREFETCHED_ICONS });
  }, [data]);

  return { cards: data, isLoading, reload };
}
