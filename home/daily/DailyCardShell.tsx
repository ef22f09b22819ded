import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { HOT_TRADES_STACK_PAD_X } from '@/hot-trades/motion/cardLayout';
import { RadialGlow } from '@/shell/ui-kit/glass/RadialGlow';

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

const Surface = () => (
  <View aria-hidden style={[StyleSheet.absoluteFill, { pointerEvents: 'none' }]}>
    <LinearGradient {...DAILY_CARD_BASE_GRADIENT} style={StyleSheet.absoluteFill} />
    {/* Of a fixed height, so that they are not drawn anew while the card grows. */}
    <View className="h-[340px]">
      <RadialGlow {...DAILY_CARD_WARM_RADIAL} />
      <RadialGlow {...DAILY_CARD_BLUE_RADIAL} />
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
