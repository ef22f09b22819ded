import { LinearGradient } from 'expo-linear-gradient';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import Svg, { Path } from 'react-native-svg';

import { hapticAskVeltaTap } from '@/shell/ui-kit/haptics';

import { HOT_GLASS_ANALYZE_CTA } from '../cardConstants';
import type { HotCardSurface } from './FavoriteVoteGlow';
import { HotTradesGlassSurface } from './HotTradesGlassSurface';

const PRESS_IN_MS = 80;
const PRESS_OUT_MS = 160;
const PRESS_SHRINK = 0.035;
const SHEEN = ['rgba(255,255,255,0.13)', 'rgba(255,255,255,0.05)'] as const;

const Sparkle = () => (
  <Svg width={17} height={17} viewBox="0 0 24 24">
    <Path
      d="M10.5 5c.8 5.2 3.3 7.7 8.5 8.5c-5.2.8-7.7 3.3-8.5 8.5c-.8-5.2-3.3-7.7-8.5-8.5c5.2-.8 7.7-3.3 8.5-8.5zM19.5 2v5M17 4.5h5"
      fill="none"
      stroke="#A9B8FF"
      strokeWidth={1.8}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  </Svg>
);

export function HotAnalyzeActionButton({ label, onPress }: { label: string; onPress?: () => void }) {
  const press = useSharedValue(0);
  const shrink = useAnimatedStyle(() => ({ transform: [{ scale: 1 - PRESS_SHRINK * press.get() }] }));
  return (
    <Pressable
      role="button"
      accessibilityLabel={label}
      onPress={onPress}
      onPressIn={() => press.set(withTiming(1, { duration: PRESS_IN_MS }))}
      onPressOut={() => press.set(withTiming(0, { duration: PRESS_OUT_MS }))}
    >
      <Animated.View style={shrink}>
        <HotTradesGlassSurface preset={HOT_GLASS_ANALYZE_CTA} borderRadius={999} insetTopHighlight>
          <LinearGradient colors={SHEEN} style={StyleSheet.absoluteFill} />
          <View className="min-h-11 flex-row items-center justify-center gap-2 px-4">
            <Sparkle />
            <Text numberOfLines={1} className="shrink font-geist-semibold text-[14px] text-[rgba(255,255,255,0.94)]">
              {label}
            </Text>
          </View>
        </HotTradesGlassSurface>
      </Animated.View>
    </Pressable>
  );
}

interface StanceRowProps {
  variant: HotCardSurface;
  nextLabel: string;
  onNext?: () => void;
}

/** The foot of a card. */
export function StanceRow({ nextLabel, onNext }: StanceRowProps) {
  function press() {
    hapticAskVeltaTap();
    onNext?.();
  }
  return (
    <View className="pt-3.5">
      <View style={styles.divider} />
      <HotAnalyzeActionButton label={nextLabel} onPress={press} />
    </View>
  );
}

const styles = StyleSheet.create({
  divider: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    height: 2 * StyleSheet.hairlineWidth,
    backgroundColor: 'rgba(255,255,255,0.16)',
    opacity: 0.9,
  },
});
