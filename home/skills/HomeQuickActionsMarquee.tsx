import { useCallback, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated from 'react-native-reanimated';

import type { SkillCard } from '@/chat/engine/skillCards';
import { measureInWindow } from '@/platform/measureInWindow';
import { useContentWidth } from '@/shell/ui-kit/contentFrame';

import type { RegisterHomeRefresh } from '../autoRefresh';
import { useRegisteredRefresh } from '../useHomeAutoRefresh';
import {
  CARD_GAP,
  CARD_HEIGHT,
  CARD_STRIDE,
  CARD_WIDTH,
  cardLayoutAt,
  copiesToFill,
  type QuickActionPress,
} from './marqueeLayout';
import { QuickActionCard } from './QuickActionCard';
import { useMarqueeTrack } from './useMarqueeTrack';
import { useSkillCards } from './useSkillCards';

interface MarqueeProps {
  paused?: boolean;
  onPressCard?: QuickActionPress;
  onRegisterRefresh?: RegisterHomeRefresh;
}

interface MovingBandProps {
  cards: SkillCard[];
  width: number;
  paused: boolean;
  onPressCard?: QuickActionPress;
}

export function QuickActionsSkeleton({ width }: { width: number }) {
  return (
    <View aria-hidden style={[styles.band, styles.row, { width, pointerEvents: 'none' }]}>
      {Array.from({ length: Math.ceil(width / CARD_STRIDE) + 1 }, (_, tile) => (
        <View
          key={tile}
          testID="skill-card-skeleton"
          className="flex-row items-center gap-2 rounded-[20px] bg-black/[0.035] px-3.5"
          style={styles.tile}
        >
          <View className="size-8 rounded-[10px] bg-black/5" />
          <View className="flex-1 gap-1.5">
            <View className="h-[9px] w-[80%] rounded-full bg-black/5" />
            <View className="h-[9px] w-[55%] rounded-full bg-black/5" />
          </View>
        </View>
      ))}
    </View>
  );
}

function MovingBand({ cards, width, paused, onPressCard }: MovingBandProps) {
  const singleSetW = Math.max(1, cards.length * CARD_STRIDE);
  const copies = copiesToFill(width, singleSetW);
  const { pan, trackStyle, controls } = useMarqueeTrack(singleSetW, paused);
  const wrapper = useRef<View>(null);
  const lastPlace = useRef<{ x: number; y: number }>(undefined);

  const measure = useCallback((then?: () => void) => {
    if (!wrapper.current) return then?.();
    measureInWindow(wrapper.current, (x, y) => {
      if (Number.isFinite(x) && Number.isFinite(y)) lastPlace.current = { x, y };
      then?.();
    });
  }, []);

  const open = useCallback(
    (card: SkillCard, cardPosition: number, copyIndex: number) => {
      controls.hold();
      const xInBand = copyIndex * singleSetW + cardPosition * CARD_STRIDE + controls.offset();
      // The feed may have scrolled since the band was laid out.
      measure(() => {
        const place = lastPlace.current;
        if (place) onPressCard?.(card, cardLayoutAt(place.x + xInBand, place.y), cardPosition);
      });
    },
    [controls, measure, onPressCard, singleSetW],
  );

  const show = useCallback((cardPosition: number) => controls.restAt(cardPosition * CARD_STRIDE), [controls]);

  return (
    <View style={[styles.band, { width }]}>
      <View ref={wrapper} collapsable={false} onLayout={() => measure()}>
        <GestureDetector gesture={pan} touchAction="pan-y">
          <Animated.View testID="skill-band" style={[styles.row, { width: copies * singleSetW }, trackStyle]}>
            {Array.from({ length: copies }, (_, copyIndex) =>
              cards.map((card, cardPosition) => (
                <QuickActionCard
                  key={`${card.cardId}-${copyIndex}`}
                  card={card}
                  cardPosition={cardPosition}
                  copyIndex={copyIndex}
                  onPressInOverride={controls.halt}
                  onPressOutOverride={controls.resume}
                  onOpenOverride={open}
                  onReachedByTab={show}
                />
              )),
            )}
          </Animated.View>
        </GestureDetector>
      </View>
    </View>
  );
}

/** The band of skill cards: an endless loop of two or more, a still row of one, nothing of none. */
export function HomeQuickActionsMarquee({ paused = false, onPressCard, onRegisterRefresh }: MarqueeProps) {
  const width = useContentWidth();
  const { cards, isLoading, reload } = useSkillCards();
  useRegisteredRefresh(reload, onRegisterRefresh);

  const [first] = cards;
  if (!first) return isLoading ? <QuickActionsSkeleton width={width} /> : null;
  if (cards.length > 1) return <MovingBand cards={cards} width={width} paused={paused} onPressCard={onPressCard} />;
  return (
    <View className="px-3.5" style={[styles.band, styles.row]}>
      <QuickActionCard card={first} cardPosition={0} onPressCard={onPressCard} />
    </View>
  );
}

const styles = StyleSheet.create({
  // The padding leaves room for the shadows of the cards.
  band: { overflow: 'hidden', paddingTop: 10, paddingBottom: 18 },
  row: { flexDirection: 'row', alignItems: 'center', gap: CARD_GAP },
  tile: { width: CARD_WIDTH, height: CARD_HEIGHT },
});
