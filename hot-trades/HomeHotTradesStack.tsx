import { createElement } from 'react';
import { Text, View } from 'react-native';

import type { RegisterHomeRefresh } from '@/home/autoRefresh';
import { HomeSectionLabel } from '@/home/HomeSectionLabel';
import { useRegisteredRefresh } from '@/home/useHomeAutoRefresh';
import { useTranslation } from '@/i18n/useTranslation';
import { useLoadedView } from '@/shell/ui-kit/useLoadedView';

import type { AskFromHotCard } from './card/useHotCardAsk';
import { HotTradesEntrance } from './deck/HotTradesEntrance';
import { HotTradesLoadingStack } from './deck/HotTradesLoadingStack';
import { hotCardListIdentity } from './hotCards';
import { useHotCards } from './useHotCards';

const loadDeck = async () => (await import('./deck/HotTradesCardStack')).HotTradesCardStack;

interface HomeHotTradesStackProps {
  onAskVelta: AskFromHotCard;
  onRegisterRefresh?: RegisterHomeRefresh;
}

/** The deck of hot trades on home. */
export function HomeHotTradesStack({ onAskVelta, onRegisterRefresh }: HomeHotTradesStackProps) {
  const { t } = useTranslation('feed');
  const { cards, enabled, isLoading, reload } = useHotCards();
  useRegisteredRefresh(reload, onRegisterRefresh);
  // Its code travels while the cards do.
  const deck = useLoadedView(loadDeck);
  const hasCards = cards.length > 0;

  if (!enabled) return null;
  return (
    <View className="pb-3">
      <HomeSectionLabel title="Hot Trades" />
      {hasCards && deck ? (
        <HotTradesEntrance identity={hotCardListIdentity(cards)}>
          {createElement(deck, { cards, onAskVelta })}
        </HotTradesEntrance>
      ) : hasCards || isLoading ? (
        <HotTradesLoadingStack />
      ) : (
        <Text className="py-8 text-center font-geist text-[14px] text-ink-mute">{t('hotTradesEmpty')}</Text>
      )}
    </View>
  );
}
