import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

import { HOT_GLASS_STOCK_CHIP, type HotGlassPreset } from '../cardConstants';

const HIGHLIGHT = ['rgba(255,255,255,0.16)', 'rgba(255,255,255,0)'] as const;

interface HotTradesGlassSurfaceProps {
  children?: ReactNode;
  borderRadius: number;
  preset?: HotGlassPreset;
  fillColor?: string;
  borderColor?: string;
  style?: StyleProp<ViewStyle>;
  insetTopHighlight?: boolean;
}

/** Glass over the dark art of a card. */
export function HotTradesGlassSurface({
  children,
  borderRadius,
  preset = HOT_GLASS_STOCK_CHIP,
  fillColor,
  borderColor,
  style,
  insetTopHighlight = false,
}: HotTradesGlassSurfaceProps) {
  return (
    <View style={[{ borderRadius }, style]}>
      <View style={[styles.clip, { borderRadius, backgroundColor: fillColor ?? preset.fill }]}>
        {children}
        {insetTopHighlight && <LinearGradient colors={HIGHLIGHT} style={styles.highlight} />}
      </View>
      <View
        style={[StyleSheet.absoluteFill, styles.border, { borderRadius, borderColor: borderColor ?? preset.border }]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  clip: { flexGrow: 1, overflow: 'hidden' },
  highlight: { position: 'absolute', top: 0, left: 0, right: 0, height: 4, pointerEvents: 'none' },
  border: { borderWidth: 1, pointerEvents: 'none' },
});
