/*
 * Draws the benefits of the current language as a grid of two columns on a faint gradient. The
 * cells are half the width and wrap, so positions 0 and 1 form the first row, 2 and 3 the second.
 * Position also chooses the icon and the dividing lines, which makes the order in the card texts
 * part of the layout.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, Text, View } from 'react-native';

import { useLocaleStore } from '@/i18n/localeStore';

import { getVeltaProCopy } from '../copy';
import { BenefitIcon } from '../icons';
import { INK, SANS, white } from '../look';

const BACKGROUND = [white(0.07), white(0.02)] as const;

export function BackBenefitGrid() {
  // Read through the store's hook, so the titles change with the language.
  const { benefits } = getVeltaProCopy(useLocaleStore((state) => state.locale));
  return (
    <LinearGradient colors={BACKGROUND} style={styles.grid}>
      <View style={styles.highlight} />
      {benefits.map(({ key, title }, position) => (
        <View key={key} style={[styles.cell, position % 2 === 1 && styles.right, position >= 2 && styles.below]}>
          <View style={styles.badge}>
            <BenefitIcon position={position} size={11.5} color="#b9d2ff" />
          </View>
          <Text numberOfLines={1} style={styles.title}>
            {title}
          </Text>
        </View>
      ))}
    </LinearGradient>
  );
}

const THIN = StyleSheet.hairlineWidth;

/**
 * The lines between cells are borders of the cells themselves: `right` adds one on the left at odd
 * positions, `below` one on top from position 2. Position 3 gets both, position 0 neither.
 * `highlight` is absolute, so it takes no place among the wrapping cells.
 */
const styles = StyleSheet.create({
  grid: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    overflow: 'hidden',
    borderRadius: 15,
    borderWidth: THIN,
    borderColor: white(0.11),
  },
  highlight: { position: 'absolute', top: 0, left: 14, right: 14, height: THIN, backgroundColor: white(0.16) },
  cell: {
    width: '50%',
    minHeight: 31,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 7,
    paddingHorizontal: 9,
    borderColor: white(0.08),
  },
  right: { borderLeftWidth: THIN },
  below: { borderTopWidth: THIN },
  badge: {
    width: 19,
    height: 19,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 7,
    backgroundColor: 'rgba(80,140,255,0.16)',
  },
  title: { flex: 1, fontFamily: SANS.semibold, fontSize: 10.4, lineHeight: 14, color: INK },
});
