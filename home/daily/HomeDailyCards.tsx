import { createElement, type ReactNode, useEffect } from 'react';
import { View } from 'react-native';

import { useTranslation } from '@/i18n/useTranslation';
import { useToast } from '@/service/toast/ToastProvider';
import { useLoadedView } from '@/shell/ui-kit/useLoadedView';

import type { RegisterHomeRefresh } from '../autoRefresh';
import { useRegisteredRefresh } from '../useHomeAutoRefresh';
import type { AskFromDailyCard } from './DailyCardPage';
import { DailyBriefSectionHeader } from './DailyCardShell';
import { DailyCardsEmptyCard, DailyCardsLoadingCard } from './DailyCardStates';
import { useFeedCards } from './useFeedCards';

const loadCarousel = async () => (await import('./DailyCarousel')).DailyCarousel;

const NAMESPACES = ['feed', 'chat'];
const LOGGED_STACK_LENGTH = 300;

interface HomeDailyCardsProps {
  onAskVelta: AskFromDailyCard;
  onRegisterRefresh?: RegisterHomeRefresh;
  /** Stands in place of the section's own title. */
  header?: ReactNode;
}

const stay = () => {};

const loggable = (error: unknown) =>
  error instanceof Error
    ? { name: error.name, message: error.message, stack: error.stack?.slice(0, LOGGED_STACK_LENGTH) }
    : error;

/** The daily brief. Cards that are shown stay through a failed load; only without any is the person told. */
export function HomeDailyCards({ onAskVelta, onRegisterRefresh, header }: HomeDailyCardsProps) {
  const { t } = useTranslation(NAMESPACES);
  const { show } = useToast();
  const { cards, enabled, error, isLoading, reload } = useFeedCards();
  const count = cards.length;
  useRegisteredRefresh(reload, onRegisterRefresh);
  // Its code travels while the cards do.
  const carousel = useLoadedView(loadCarousel);

  useEffect(() => {
    if (!error || isLoading || count > 0) return;
    console.warn('[HomeDailyCards] feed error → toast networkErrorRetry', { error: loggable(error) });
    show(t('chat:networkErrorRetry'));
  }, [error, isLoading, count, show, t]);

  if (!enabled) return null;
  const heading = header ?? <DailyBriefSectionHeader title={t('dailyBrief.sectionTitle')} />;
  const withoutCards = (loading: boolean) => (
    <View>
      {heading}
      {loading ? (
        <DailyCardsLoadingCard onPrev={stay} onNext={stay} />
      ) : (
        <DailyCardsEmptyCard message={t('dailyBrief.dailyBriefEmpty')} />
      )}
    </View>
  );
  if (count === 0) return withoutCards(isLoading);
  return carousel ? createElement(carousel, { cards, header: heading, onAskVelta }) : withoutCards(true);
}
