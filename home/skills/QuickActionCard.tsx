import { memo, useRef } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';

import { HomeGlassSurface, shouldUseNativeLiquidGlass } from '@/chat/cards/kit/HomeGlassSurface';
import type { SkillCard } from '@/chat/engine/skillCards';
import { followTab } from '@/platform/accessibility';
import { measureInWindow } from '@/platform/measureInWindow';

import { consumeTapToDismissKeyboard } from '../keyboardTap';
import { CARD_HEIGHT, CARD_WIDTH, cardLayoutAt, type QuickActionPress } from './marqueeLayout';
import { SkillCardIconPlaceholder } from './SkillCardIconPlaceholder';

const PRESS = { duration: 90, easing: Easing.out(Easing.cubic) };
const RELEASE = { duration: 170, easing: Easing.out(Easing.back(0.75)) };
const PRESSED_SHRINK = 0.04;

interface QuickActionCardProps {
  card: SkillCard;
  cardPosition: number;
  onPressCard?: QuickActionPress;
  /** From here on for the moving band, which knows better than the card where it stands. */
  copyIndex?: number;
  onPressInOverride?: () => void;
  onPressOutOverride?: () => void;
  onOpenOverride?: (card: SkillCard, cardPosition: number, copyIndex: number) => void;
  onReachedByTab?: (cardPosition: number) => void;
}

const finiteOrZero = (value: number) => (Number.isFinite(value) ? value : 0);

export const QuickActionCard = memo(function QuickActionCard({
  card,
  cardPosition,
  onPressCard,
  copyIndex = 0,
  onPressInOverride,
  onPressOutOverride,
  onOpenOverride,
  onReachedByTab,
}: QuickActionCardProps) {
  const target = useRef<View>(null);
  const pressed = useSharedValue(0);
  const pressStyle = useAnimatedStyle(() => ({ transform: [{ scale: 1 - PRESSED_SHRINK * pressed.get() }] }));

  function open() {
    if (consumeTapToDismissKeyboard()) return;
    if (onOpenOverride) return onOpenOverride(card, cardPosition, copyIndex);
    measureInWindow(target.current, (x, y) =>
      onPressCard?.(card, cardLayoutAt(finiteOrZero(x), finiteOrZero(y)), cardPosition),
    );
  }

  return (
    <Pressable
      ref={target}
      role="button"
      accessibilityLabel={card.title}
      // The copies show the same cards again.
      {...followTab(
        copyIndex === 0,
        () => onReachedByTab?.(cardPosition),
        () => onPressOutOverride?.(),
      )}
      onPress={open}
      onPressIn={() => {
        onPressInOverride?.();
        pressed.set(withTiming(1, PRESS));
      }}
      onPressOut={() => {
        onPressOutOverride?.();
        pressed.set(withTiming(0, RELEASE));
      }}
      style={styles.card}
    >
      <Animated.View style={[styles.layer, pressStyle]}>
        <HomeGlassSurface
          borderRadius={20}
          preferNativeLiquidGlass
          style={!shouldUseNativeLiquidGlass() && styles.shadow}
          contentClassName="flex-row items-center gap-2 px-3.5"
          contentStyle={styles.card}
        >
          <View className="size-8 items-center justify-center rounded-[10px] border border-line bg-black/[0.025]">
            <SkillCardIconPlaceholder uri={card.icon?.value} size={16} />
          </View>
          <Text
            numberOfLines={2}
            maxFontSizeMultiplier={1.3}
            className="flex-1 font-geist-semibold text-[12px] leading-[15px] text-home-ink"
          >
            {card.title}
          </Text>
        </HomeGlassSurface>
      </Animated.View>
    </Pressable>
  );
});

const styles = StyleSheet.create({
  card: { width: CARD_WIDTH, height: CARD_HEIGHT, borderRadius: 20 },
  layer: { pointerEvents: 'none' },
  shadow: { boxShadow: '0 4px 12px rgba(20,24,40,0.06), inset 0 1px 0 rgba(255,255,255,0.9)' },
});
