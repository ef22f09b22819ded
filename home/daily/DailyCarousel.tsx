import { memo, type ReactNode, useCallback, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { Carousel, type CarouselPanGesture, type CarouselRef } from 'react-native-reanimated-carousel';

import { hotTradesCardLayout } from '@/hot-trades/motion/cardLayout';
import type { AppLocale } from '@/i18n/appLocale';
import { useLocaleStore } from '@/i18n/localeStore';
import { useTranslation } from '@/i18n/useTranslation';
import { outOfReach } from '@/platform/accessibility';
import { useContentWidth } from '@/shell/ui-kit/contentFrame';
import { hapticDailyCardPageChange } from '@/shell/ui-kit/haptics';
import { useToday } from '@/shell/ui-kit/useNow';

import { useHomeFeedScrollNativeGesture } from '../feedScrollGesture';
import { formatCardTimeLabel } from './cardTime';
import { resolveDailyAccent } from './colors';
import { DailyCardFooter } from './DailyCardFooter';
import { type AskFromDailyCard, DailyCardPage } from './DailyCardPage';
import { DailyCardShell } from './DailyCardShell';
import type { FeedCard } from './feedCards';
import {
  DAILY_EDGE_MID_CONFIG,
  DAILY_EDGE_NUDGE_PX,
  DAILY_EDGE_REST_CONFIG,
  DAILY_PAGE_IN_CONFIG,
  dailyCarouselCustomAnimation,
} from './pageMotion';
import { trackDailyCardClickAction } from './tracking';
import { useDailyCardImpressions } from './useDailyCardImpressions';
import { useDailyCarouselStackHeight } from './useDailyCarouselStackHeight';

const PAGE_ANIMATION = { type: 'timing', ...DAILY_PAGE_IN_CONFIG } as const;
const DRAG_STARTS_AFTER = 8;
const FEED_SCROLLS_AFTER = 28;

interface DailyCarouselItemProps {
  card: FeedCard;
  /** Another page shows. */
  isAway?: boolean;
  /** The page's position, from -1 to 1. */
  animationValue: SharedValue<number>;
  locale: AppLocale;
  onAskVelta: AskFromDailyCard;
  onCardLayout: (id: number, height: number) => void;
  onCardBodyPress: (card: FeedCard) => void;
}

interface DailyCarouselProps {
  /** At least one. */
  cards: FeedCard[];
  header: ReactNode;
  onAskVelta: AskFromDailyCard;
}

export const DailyCarouselItem = memo(function DailyCarouselItem(props: DailyCarouselItemProps) {
  const { card, isAway = false, animationValue, locale, onAskVelta, onCardLayout, onCardBodyPress } = props;
  const fade = useAnimatedStyle(() => ({ opacity: Math.max(0, 1 - Math.abs(animationValue.get())) }));
  return (
    <View
      style={styles.page}
      onLayout={({ nativeEvent }) => onCardLayout(card.id, nativeEvent.layout.height)}
      {...outOfReach(isAway)}
    >
      <Animated.View style={fade}>
        <DailyCardPage card={card} locale={locale} onAskVelta={onAskVelta} onBodyPress={() => onCardBodyPress(card)} />
      </Animated.View>
    </View>
  );
});

/** The daily cards, one at a time, above the footer that turns them. */
export function DailyCarousel({ cards, header, onAskVelta }: DailyCarouselProps) {
  const { t } = useTranslation('feed');
  const locale = useLocaleStore((state) => state.locale);
  const today = useToday();
  const { cardWidth } = hotTradesCardLayout(useContentWidth());
  const feedScroll = useHomeFeedScrollNativeGesture();
  const section = useRef<View>(null);
  const carousel = useRef<CarouselRef>(null);
  const edgeOffset = useSharedValue(0);
  const edgeStyle = useAnimatedStyle(() => ({ transform: [{ translateX: edgeOffset.get() }] }));

  const [index, setIndex] = useState(0);
  // A list that is too short for the page on show begins again, in a new carousel.
  const [restarts, setRestarts] = useState(0);
  const last = cards.length - 1;
  if (index > last) {
    setIndex(0);
    setRestarts(restarts + 1);
  }
  const stack = useDailyCarouselStackHeight({ feedCards: cards, index: Math.min(index, last), setIndex });
  const { handleCardLayout, handleScrollEnd, resetFooterIndex } = stack;
  useEffect(() => {
    if (restarts === 0) return;
    // The old carousel never reports the end of a movement that it had begun.
    handleScrollEnd(0);
    resetFooterIndex();
  }, [restarts, handleScrollEnd, resetFooterIndex]);
  useDailyCardImpressions(section, cards, index);

  const card = cards[Math.min(index, last)]!;
  const footerIndex = Math.min(stack.footerIndex, last);
  const footerCard = cards[footerIndex]!;

  function turn(action: 'prev' | 'next') {
    if (action === 'prev' ? index > 0 : index < last) {
      trackDailyCardClickAction(card, cards, action);
      carousel.current?.[action]();
      return;
    }
    const nudge = action === 'next' ? -DAILY_EDGE_NUDGE_PX : DAILY_EDGE_NUDGE_PX;
    edgeOffset.set(withSequence(withTiming(nudge, DAILY_EDGE_MID_CONFIG), withTiming(0, DAILY_EDGE_REST_CONFIG)));
  }

  function settle(page: number) {
    if (page !== index) hapticDailyCardPageChange();
    handleScrollEnd(page);
  }

  const configurePan = useCallback(
    (pan: CarouselPanGesture) => {
      pan.activeOffsetX([-DRAG_STARTS_AFTER, DRAG_STARTS_AFTER]).failOffsetY([-FEED_SCROLLS_AFTER, FEED_SCROLLS_AFTER]);
      pan.config.touchAction = 'pan-y';
      if (feedScroll) pan.blocksExternalGesture(feedScroll);
    },
    [feedScroll],
  );
  const reportBodyPress = useCallback(
    (pressed: FeedCard) => trackDailyCardClickAction(pressed, cards, 'card_body'),
    [cards],
  );

  return (
    <View ref={section} collapsable={false}>
      {header}
      <DailyCardShell
        footer={
          <DailyCardFooter
            total={cards.length}
            index={footerIndex}
            dateLabel={formatCardTimeLabel(footerCard.card_time, locale, t, today)}
            accent={resolveDailyAccent(footerCard.tag).accent}
            interactionLocked={stack.interactionLocked}
            onPrev={() => turn('prev')}
            onNext={() => turn('next')}
          />
        }
      >
        <Animated.View style={edgeStyle}>
          <View
            aria-hidden
            pointerEvents="none"
            style={[styles.page, { width: cardWidth, opacity: 0 }]}
            onLayout={stack.handleSizerLayout}
            {...outOfReach(true)}
          >
            <DailyCardPage card={card} locale={locale} onAskVelta={onAskVelta} />
          </View>
          <Animated.View testID="daily-pages" style={[styles.stack, stack.stackAnimatedStyle]}>
            <Carousel
              key={restarts}
              ref={carousel}
              data={cards}
              loop={false}
              scrollEnabled={last > 0}
              itemSize={cardWidth}
              style={{ width: cardWidth, height: '100%' }}
              renderWindowSize={3}
              animation={PAGE_ANIMATION}
              itemAnimation={dailyCarouselCustomAnimation}
              progress={stack.progressSv}
              onConfigurePanGesture={configurePan}
              onScrollStart={stack.handleScrollStart}
              onSnapToItem={settle}
              renderItem={({ item, relativeProgress }) => (
                <DailyCarouselItem
                  card={item}
                  isAway={item !== card}
                  animationValue={relativeProgress}
                  locale={locale}
                  onAskVelta={onAskVelta}
                  onCardLayout={handleCardLayout}
                  onCardBodyPress={reportBodyPress}
                />
              )}
            />
          </Animated.View>
        </Animated.View>
      </DailyCardShell>
    </View>
  );
}

const styles = StyleSheet.create({
  // Out of the flow, a page takes its natural height whatever the stack has.
  page: { position: 'absolute', left: 0, top: 0, width: '100%' },
  stack: { minHeight: 164 },
});
