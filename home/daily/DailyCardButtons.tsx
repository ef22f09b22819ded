import { LinearGradient } from 'expo-linear-gradient';
import { useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import Animated from 'react-native-reanimated';

import { MONO_FACE } from '@/platform/systemFaces';
import { absoluteFillObject } from '@/service/utils/absoluteFillObject';
import { hapticAskVeltaTap } from '@/shell/ui-kit/haptics';

import {
  DAILY_ACT_GRADIENT_AXIS,
  type DailyAccent,
  resolveDailyActIndexStyle,
  resolveDailyActPressedTokens,
  resolveDailyActTokens,
  resolveDailyWhyTokens,
} from './colors';

interface DailyButtonProps {
  label: string;
  onPress: () => void;
}

const TINT_FADE = { transitionProperty: 'opacity', transitionDuration: 120 } as const;

export function DailyWhyButton({ label, onPress }: DailyButtonProps) {
  const { color, backgroundColor, borderColor, pressedBackgroundColor } = resolveDailyWhyTokens();
  return (
    <Pressable
      role="button"
      onPress={onPress}
      style={({ pressed }) => [
        styles.pill,
        { paddingHorizontal: 14, backgroundColor, borderColor },
        pressed && { backgroundColor: pressedBackgroundColor, transform: [{ scale: 0.98 }] },
      ]}
    >
      <Text style={[styles.label, { color }]}>{label}</Text>
    </Pressable>
  );
}

export function DailyActButton({
  index,
  label,
  accent,
  onPress,
}: DailyButtonProps & { index: number; accent: DailyAccent }) {
  const [pressed, setPressed] = useState(false);
  const look = pressed ? resolveDailyActPressedTokens(accent) : resolveDailyActTokens(accent);
  const badge = resolveDailyActIndexStyle(accent);
  return (
    <Pressable
      role="button"
      onPress={() => {
        hapticAskVeltaTap();
        onPress();
      }}
      onPressIn={() => setPressed(true)}
      onPressOut={() => setPressed(false)}
      style={[
        styles.pill,
        { paddingLeft: 7, paddingRight: 13, borderColor: look.borderColor, boxShadow: look.boxShadow },
        pressed && { transform: [{ scale: 0.995 }] },
      ]}
    >
      <LinearGradient colors={look.gradientColors} {...DAILY_ACT_GRADIENT_AXIS} style={styles.layer} />
      <View style={[styles.badge, { backgroundColor: badge.backgroundColor }]}>
        <Text style={[styles.number, { color: badge.color }]}>{String(index + 1).padStart(2, '0')}</Text>
      </View>
      <Text style={[styles.label, { color: look.labelColor }]}>{label}</Text>
      <Animated.View
        style={[styles.layer, TINT_FADE, { backgroundColor: accent.accentSoft, opacity: pressed ? 1 : 0 }]}
      />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 7,
    minHeight: 36,
    maxWidth: '100%',
    paddingVertical: 6,
    borderRadius: 999,
    borderWidth: 1,
  },
  layer: { ...absoluteFillObject, borderRadius: 999, pointerEvents: 'none' },
  label: { flexShrink: 1, fontFamily: 'Geist_700Bold', fontSize: 12, lineHeight: 16 },
  badge: { minWidth: 24, paddingHorizontal: 5, paddingVertical: 4, borderRadius: 999, alignItems: 'center' },
  number: { fontFamily: MONO_FACE, fontSize: 10, lineHeight: 14, fontWeight: '700' },
});
