import { useEffect, useMemo, useRef, useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { useAnimatedReaction, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { useLatest } from '@/service/utils/useLatest';

import type { FeedCard } from './feedCards';
import { DAILY_PAGE_IN_CONFIG, heightBetweenPages } from './pageMotion';

interface Pages {
  feedCards: readonly FeedCard[];
  /** The page on which the carousel last settled. */
  index: number;
  setIndex: (index: number) => void;
}

const heightsOf = (cards: readonly FeedCard[], measured: Map<number, number>) =>
  cards.map(({ id }) => measured.get(id) ?? 0);

/** Gives the stack of pages the height of the page on show; between two pages, the height follows the finger. */
export function useDailyCarouselStackHeight(pages: Pages) {
  const { feedCards } = pages;
  const [footerIndex, setFooterIndex] = useState(0);
  const [interactionLocked, setInteractionLocked] = useState(false);
  const pagesRef = useLatest(pages);
  const measuredRef = useRef(new Map<number, number>());
  const scrollingRef = useRef(false);
  const heights = useSharedValue<number[]>([]);
  const stackHeight = useSharedValue(0);
  const progressSv = useSharedValue(0);
  const lastWholePage = useSharedValue(-1);

  useEffect(() => heights.set(heightsOf(feedCards, measuredRef.current)), [feedCards, heights]);

  const count = feedCards.length;
  useAnimatedReaction(
    () => progressSv.get(),
    (position) => {
      // Just before the first page, rounding gives -0.
      const page = Math.round(position) || 0;
      if (page !== lastWholePage.get() && page >= 0 && page < count) {
        lastWholePage.set(page);
        scheduleOnRN(setFooterIndex, page);
      }
      const height = heightBetweenPages(heights.get(), position);
      if (height > 0) stackHeight.set(height);
    },
    [count],
  );

  // The pages keep these while the carousel turns, and so are not drawn again.
  const handlers = useMemo(() => {
    const cardOnShow = () => pagesRef.current.feedCards[pagesRef.current.index];
    function setScrolling(scrolling: boolean) {
      scrollingRef.current = scrolling;
      setInteractionLocked(scrolling);
    }
    function handleCardLayout(id: number, height: number) {
      if (height <= 0) return;
      measuredRef.current.set(id, height);
      heights.set(heightsOf(pagesRef.current.feedCards, measuredRef.current));
      if (id === cardOnShow()?.id && !scrollingRef.current) stackHeight.set(height);
    }
    return {
      handleCardLayout,
      handleSizerLayout({ nativeEvent }: LayoutChangeEvent) {
        const card = cardOnShow();
        if (card) handleCardLayout(card.id, nativeEvent.layout.height);
      },
      handleScrollStart: () => setScrolling(true),
      handleScrollEnd(page: number) {
        setScrolling(false);
        pagesRef.current.setIndex(page);
        setFooterIndex(page);
        lastWholePage.set(page);
        const height = heightsOf(pagesRef.current.feedCards, measuredRef.current)[page];
        if (height) stackHeight.set(withTiming(height, DAILY_PAGE_IN_CONFIG));
      },
      resetFooterIndex() {
        setFooterIndex(0);
        lastWholePage.set(-1);
      },
    };
  }, [heights, lastWholePage, pagesRef, stackHeight]);

  const stackAnimatedStyle = useAnimatedStyle(() =>
    stackHeight.get() > 0 ? { height: stackHeight.get(), overflow: 'hidden' } : {},
  );

  return { ...handlers, stackAnimatedStyle, footerIndex, interactionLocked, progressSv };
}
