import { LinearGradient } from 'expo-linear-gradient';
import { type ReactNode, useId } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Svg, { Defs, RadialGradient, Rect, Stop } from 'react-native-svg';

import { HOT_TRADES_STACK_PAD_X } from '@/hot-trades/motion/cardLayout';

import {
  DAILY_CARD_BASE_GRADIENT,
  DAILY_CARD_BLUE_RADIAL,
  DAILY_CARD_BORDER_COLOR,
  DAILY_CARD_OVERLAY_TINT,
  DAILY_CARD_OVERLAY_TOP,
  DAILY_CARD_SHADOW,
  DAILY_CARD_WARM_RADIAL,
} from './colors';

/** Other headers over the shell use it too. */
export const DAILY_BRIEF_TITLE_CLASS =
  'font-geist-bold text-home-section uppercase tracking-[2.4px] text-[rgba(9,12,14,0.54)]';

export function DailyBriefSectionHeader({ title }: { title: string }) {
  return (
    <View className="flex-row items-center px-5 py-2">
      <Text role="heading" className={DAILY_BRIEF_TITLE_CLASS}>
        {title}
      </Text>
    </View>
  );
}

function Glow({ cx, cy, r, color, opacity }: typeof DAILY_CARD_WARM_RADIAL) {
  const id = useId();
  return (
    <Svg width="100%" height="100%" style={StyleSheet.absoluteFill}>
      <Defs>
        <RadialGradient id={id} cx={cx} cy={cy} fx={cx} fy={cy} r={r}>
          <Stop offset={0} stopColor={color} stopOpacity={opacity} />
          <Stop offset={1} stopColor={color} stopOpacity={0} />
        </RadialGradient>
      </Defs>
      <Rect width="100%" height="100%" fill={`url(#${id})`} />
    </Svg>
  );
}

const Surface = () => (
  <View aria-hidden style={[StyleSheet.absoluteFill, { pointerEvents: 'none' }]}>
    <LinearGradient {...DAILY_CARD_BASE_GRADIENT} style={StyleSheet.absoluteFill} />
    {/* Of a fixed height, so that they are not drawn anew while the card grows. */}
    <View className="h-[340px]">
      <Glow {...DAILY_CARD_WARM_RADIAL} />
      <Glow {...DAILY_CARD_BLUE_RADIAL} />
    </View>
    <LinearGradient {...DAILY_CARD_OVERLAY_TOP} style={styles.overlay} />
    <View style={[styles.overlay, { backgroundColor: DAILY_CARD_OVERLAY_TINT }]} />
  </View>
);

/** The frosted panel of the brief. It clips, so that a turning page never draws outside it. */
export function DailyCardShell({ children, footer }: { children?: ReactNode; footer?: ReactNode }) {
  return (
    <View style={styles.shell}>
      <Surface />
      {children}
      {footer}
    </View>
  );
}

const styles = StyleSheet.create({
  shell: {
    marginHorizontal: HOT_TRADES_STACK_PAD_X,
    marginBottom: 16,
    borderRadius: 30,
    borderWidth: 1,
    borderColor: DAILY_CARD_BORDER_COLOR,
    boxShadow: DAILY_CARD_SHADOW,
    overflow: 'hidden',
  },
  overlay: { position: 'absolute', left: 1, right: 1, top: 1, bottom: 1, borderRadius: 29 },
});
