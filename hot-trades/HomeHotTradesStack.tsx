import { lazy, Suspense, useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';

import type { RegisterHomeRefresh } from '@/home/autoRefresh';
import { HomeSectionLabel } from '@/home/HomeSectionLabel';
import { useRegisteredRefresh } from '@/home/useHomeAutoRefresh';

import type { AskFromHotCard } from './card/useHotCardAsk';
import { HotTradesEntrance } from './deck/HotTradesEntrance';
import { HotTradesLoadingStack } from './deck/HotTradesLoadingStack';
import { hotCardListIdentity } from './hotCards';
import { useHotCards } from './useHotCards';

const loadDeck = async () => ({ default: (await import('./deck/HotTradesCardStack')).HotTradesCardStack });
const HotTradesCardStack = lazy(loadDeck);

export interface HomeHotTradesStackProps {
  onAskVelta: AskFromHotCard;
  onRegisterRefresh?: RegisterHomeRefresh;
}

/** The deck of hot trades on home. */
export function HomeHotTradesStack({ onAskVelta, onRegisterRefresh }: HomeHotTradesStackProps) {
  const { t } = useTranslation('feed');
  const { cards, enabled, isLoading, reload } = useHotCards();
  useRegisteredRefresh(reload, onRegisterRefresh);
  // Its code travels while the cards do. After a failure, drawing it asks again.
  useEffect(() => void loadDeck().catch(() => undefined), []);

  if (!enabled) return null;
  return (
    <View className="pb-3">
      <HomeSectionLabel title="Hot Trades" />
      {cards.length > 0 ? (
        <Suspense fallback={<HotTradesLoadingStack />}>
          <HotTradesEntrance identity={hotCardListIdentity(cards)}>
            <HotTradesCardStack cards={cards} onAskVelta={onAskVelta} />
          </HotTradesEntrance>
        </Suspense>
      ) : isLoading ? (
        <HotTradesLoadingStack />
      ) : (
        <Text className="py-8 text-center font-geist text-[14px] text-ink-mute">{t('hotTradesEmpty')}</Text>
      )}
    </View>
  );
}
