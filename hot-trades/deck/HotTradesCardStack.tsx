/*
 * Draws the swipeable deck and keeps two records of where it stands. The shared values in deck are
 * written by the pan handlers and read by the cards on the UI thread, while place is React state
 * that decides which cards are mounted, which covers are fetched and which card is reported. A
 * committed swipe returns through moveOn, which brings place up to date with the deck. A list of
 * another identity starts both records again at index 0.
 */
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';

import { trackHotCardImpression, trackHotcardSwipe } from '@/analytics/cardTrackers';
import { veltaSensorsContext } from '@/analytics/funnelContext';
import { useHomeFeedScrollNativeGesture } from '@/home/feedScrollGesture';
import { useContentWidth } from '@/shell/ui-kit/contentFrame';
import { prefetchRemoteImages } from '@/shell/ui-kit/remoteImages';

import { type AskFromHotCard, describeHotCard } from '../card/useHotCardAsk';
import { type HotCard, hotCardListIdentity } from '../hotCards';
import { HOT_TRADES_STACK_EXTRA_HEIGHT, hotTradesCardLayout } from '../motion/cardLayout';
import { indicesFrom, mountedCardIndices, type SwipeCommit } from '../motion/navigation';
import { circularStackOffset } from '../motion/stackLayers';
import { HOT_SWIPE } from '../motion/swipeConstants';
import {
  applyPanBeginFromGesture,
  applyPanEndFromGesture,
  applyPanFinalizeFromGesture,
  applyPanUpdateFromGesture,
  type Deck,
  resetDeck,
} from './deckGestures';
import { createDeckValues } from './deckValues';
import { StackCard } from './StackCard';

const PREFETCHED_COVERS = 4;
/**
 * The flying card is no longer the active one, yet its StackCard draws the flight, so cards that
 * have just left are also handed to mountedCardIndices.
 */
const KEPT_FLOWN = 2;

/** Where the deck stands in the list of one identity. It changes once for each swipe. */
interface Place {
  identity: string;
  activeIndex: number;
  /**
   * A copy made at the swipe, because the array in the deck is changed in place.
   */
  flyHistory: readonly number[];
  /** The most recent first. */
  recentlyFlown: readonly number[];
}

const startOf = (identity: string): Place => ({ identity, activeIndex: 0, flyHistory: [], recentlyFlown: [] });

/**
 * Stops before it takes a swipe index if either card is absent from the list, so such a swipe
 * leaves no gap in the count.
 */
function reportSwipe(cards: HotCard[], { outgoing, next, dir }: SwipeCommit) {
  const from = cards[outgoing];
  const to = cards[next];
  if (!from || !to) return;
  trackHotcardSwipe({
    from_card_id: from.feedId,
    to_card_id: to.feedId,
    direction: dir > 0 ? 'left' : 'right',
    swipe_index: veltaSensorsContext.nextHotCardSwipeIndex(),
  });
}

/** Reports each card once in the life of the deck, when it first leads. */
function useImpression(card: HotCard | undefined, position: number) {
  // The set outlives a change of list: a card that comes back in a later list is not reported
  // again.
  const seen = useRef(new Set<string>());
  useEffect(() => {
    if (!card || seen.current.has(card.feedId)) return;
    seen.current.add(card.feedId);
    trackHotCardImpression(describeHotCard(card, position));
  }, [card, position]);
}

interface HotTradesCardStackProps {
  /** At least one. */
  cards: HotCard[];
  onAskVelta: AskFromHotCard;
}

/** A circle of cards: a swipe to the left brings the next one, a swipe to the right the last one back. */
export function HotTradesCardStack({ cards, onAskVelta }: HotTradesCardStackProps) {
  const stackWidth = useContentWidth();
  const layout = hotTradesCardLayout(stackWidth);
  const feedScroll = useHomeFeedScrollNativeGesture();
  const identity = hotCardListIdentity(cards);
  const total = cards.length;

  // Built once and then changed in place, so the gestures can write without a render. The total
  // counts here for the first list; later totals arrive through resetDeck.
  const [deck] = useState<Deck>(() => ({ values: createDeckValues(total), flyHistory: [] }));
  const [place, setPlace] = useState(() => startOf(identity));
  // Setting state during render makes React render again before it commits. Without it, going from
  // five cards with index 4 active to a list of three would commit a deck whose active card does
  // not exist.
  if (place.identity !== identity) setPlace(startOf(identity));
  // Also runs on mount, where it fills the preview targets that start at -1. A refresh with the
  // same ids and total does not run it, so the user keeps their place.
  useLayoutEffect(() => resetDeck(deck, total), [deck, identity, total]);

  const { activeIndex } = place;
  useImpression(cards[activeIndex], activeIndex + 1);
  useEffect(() => {
    const covers = indicesFrom(activeIndex, PREFETCHED_COVERS, cards.length).map((at) => cards[at]?.coverImageUrl);
    void prefetchRemoteImages(covers, { limit: PREFETCHED_COVERS });
  }, [activeIndex, cards]);

  // Called by applyPanEndFromGesture after it has updated the history and before the flight
  // starts.
  function moveOn(swipe: SwipeCommit) {
    reportSwipe(cards, swipe);
    const flyHistory = [...deck.flyHistory];
    // A Set keeps the first of two equal entries, so a card that flies again moves to the front: 1
    // leaving with [2, 1] gives [1, 2]. With [0, 3] it gives [1, 0], as the slice drops the
    // oldest.
    setPlace((before) => ({
      identity: before.identity,
      activeIndex: swipe.next,
      flyHistory,
      recentlyFlown: [...new Set([swipe.outgoing, ...before.recentlyFlown])].slice(0, KEPT_FLOWN),
    }));
  }

  // The callbacks run on the JS thread because they change a plain array and set React state.
  // Sideways travel activates the pan and vertical travel fails it; the feed's scroll gesture, if
  // there is one, waits for that failure before it can start.
  const pan = Gesture.Pan()
    .withTestId('hot-trades-pan')
    .runOnJS(true)
    .activeOffsetX([-HOT_SWIPE.activeOffsetXPx, HOT_SWIPE.activeOffsetXPx])
    .failOffsetY([-HOT_SWIPE.failOffsetYPx, HOT_SWIPE.failOffsetYPx])
    .blocksExternalGesture(...(feedScroll ? [feedScroll] : []))
    .onBegin(() => applyPanBeginFromGesture(deck))
    .onUpdate(({ translationX }) => applyPanUpdateFromGesture(deck, translationX))
    .onEnd((release) => applyPanEndFromGesture(deck, release, { ...layout, stackWidth }, moveOn))
    .onFinalize(() => applyPanFinalizeFromGesture(deck));

  const mounted = mountedCardIndices(activeIndex, total, place.flyHistory, place.recentlyFlown);
  return (
    <GestureDetector gesture={pan} touchAction="pan-y">
      <View
        collapsable={false}
        style={{ width: stackWidth, height: layout.cardHeight + HOT_TRADES_STACK_EXTRA_HEIGHT }}
      >
        <View role="group" accessibilityLabel="Hot Trades card stack" style={styles.area}>
          {cards.map(
            (card, index) =>
              mounted.has(index) && (
                <StackCard
                  key={card.id}
                  {...deck.values}
                  {...layout}
                  card={card}
                  index={index}
                  stackOffset={circularStackOffset(index, activeIndex, total)}
                  stackWidth={stackWidth}
                  onAskVelta={onAskVelta}
                />
              ),
          )}
        </View>
      </View>
    </GestureDetector>
  );
}

/**
 * The area itself takes no touches, but the cards in it still do.
 */
const styles = StyleSheet.create({ area: { flex: 1, pointerEvents: 'box-none' } });
