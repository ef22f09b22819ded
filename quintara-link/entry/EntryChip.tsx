import { LinearGradient } from 'expo-linear-gradient';
import { useId } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import Svg, { Defs, RadialGradient, Rect, Stop } from 'react-native-svg';

import { LineIcon } from '@/shell/ui-kit/icons';

import { CHAIN_LINK_PATH } from '../dialogs/QuintaraBindConnectionHeader';
import type { ChipState } from './chipState';

const RADIUS = 12;
const HAIRLINE = StyleSheet.hairlineWidth;

const LIGHT = {
  unbound: { iconBox: '#EFF0F3', accent: '#7C8290', text: '#656C79' },
  live: { iconBox: '#EBE2F7', accent: '#8A65B3', text: '#79549F' },
  paper: { iconBox: '#E2EBF9', accent: '#6389BA', text: '#557AA7' },
};

const LIGHT_GRADIENTS = {
  unbound: ['rgba(255,255,255,0.82)', 'rgba(248,250,254,0.64)', 'rgba(226,232,244,0.49)'],
  live: ['rgba(255,252,255,0.82)', 'rgba(246,238,253,0.62)', 'rgba(225,205,246,0.46)'],
  paper: ['rgba(252,253,255,0.82)', 'rgba(235,243,253,0.64)', 'rgba(209,227,248,0.49)'],
} as const;

const DARK = {
  unbound: { iconBox: '#343A46', accent: '#A5AFBF', text: '#BAC1CE' },
  live: { iconBox: '#483459', accent: '#C6A5E5', text: '#C6A5E5' },
  paper: { iconBox: '#344B68', accent: '#A0B6D7', text: '#A0B6D7' },
};

const DARK_GROUNDS = {
  unbound: { backgroundColor: '#252831', borderColor: '#3A404C' },
  live: { backgroundColor: '#32263F', borderColor: '#59426F' },
  paper: { backgroundColor: '#263347', borderColor: '#485D7D' },
};

const ICON_PATHS = {
  unbound: CHAIN_LINK_PATH,
  live: 'M5 21v-4M10 21v-7M15 21v-5M20 21V11M4 12l6-5 4 3 6-6',
  paper: 'M9 3h6M10 3v6l-5.3 9.8A1.5 1.5 0 0 0 6 21h12a1.5 1.5 0 0 0 1.3-2.2L14 9V3M7 15h10',
};

export const EntryIcon = ({ state, color }: { state: ChipState; color: string }) => (
  <LineIcon d={ICON_PATHS[state]} size={14} color={color} strokeWidth={2} />
);

export const ChevronUp = ({ color }: { color: string }) => (
  <View className="size-4 items-center justify-center opacity-65">
    <LineIcon d="M6 15l6-6 6 6" size={12} color={color} strokeWidth={2.4} />
  </View>
);

export function GlassLayers() {
  const highlight = useId();
  return (
    <View style={styles.layer}>
      <Svg width="100%" height="100%">
        <Defs>
          <RadialGradient id={highlight} cx="0%" cy="0%" rx="70%" ry="130%" fx="0%" fy="0%">
            <Stop offset={0} stopColor="#FFFFFF" stopOpacity={0.8} />
            <Stop offset={1} stopColor="#FFFFFF" stopOpacity={0} />
          </RadialGradient>
        </Defs>
        <Rect width="100%" height="100%" fill={`url(#${highlight})`} />
      </Svg>
      <LinearGradient colors={['rgba(255,255,255,0.3)', 'rgba(255,255,255,0)']} style={styles.layer} />
      <View style={[styles.layer, styles.ring]} />
      <View style={[styles.layer, styles.litEdges]} />
    </View>
  );
}

interface EntryChipProps {
  state: ChipState;
  label: string;
  isDark: boolean;
  onPress: () => void;
}

export function EntryChip({ state, label, isDark, onPress }: EntryChipProps) {
  const { iconBox, accent, text } = (isDark ? DARK : LIGHT)[state];
  return (
    <Pressable
      role="button"
      aria-label={label}
      onPress={() => onPress()}
      className="active:opacity-80"
      style={[styles.place, styles.chip, isDark && DARK_GROUNDS[state]]}
    >
      {!isDark && (
        <>
          <LinearGradient
            colors={LIGHT_GRADIENTS[state]}
            locations={[0, 0.54, 1]}
            start={{ x: 0, y: 0 }}
            end={{ x: 1, y: 1 }}
            style={styles.layer}
          />
          <GlassLayers />
        </>
      )}
      <View
        className="size-5 items-center justify-center rounded-md"
        style={[{ backgroundColor: iconBox }, !isDark && styles.litEdges]}
      >
        <EntryIcon state={state} color={accent} />
      </View>
      <Text numberOfLines={1} className="shrink font-geist-medium text-xs" style={{ color: text }}>
        {label}
        {state === 'unbound' && <Text style={{ opacity: 0.78 }}> →</Text>}
      </Text>
      {state !== 'unbound' && <ChevronUp color={accent} />}
    </Pressable>
  );
}

/** Keeps the row above the composer as high as the chip will be. */
export const EntryChipPlaceholder = () => <View style={[styles.place, styles.placeholder]} />;

const styles = StyleSheet.create({
  place: { height: 34, alignSelf: 'flex-start', marginStart: 18, marginBottom: 3 },
  placeholder: { width: 1, opacity: 0, pointerEvents: 'none' },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingLeft: 7,
    paddingRight: 10,
    overflow: 'hidden',
    borderRadius: RADIUS,
    borderWidth: 2 * HAIRLINE,
    borderColor: 'rgba(150,160,185,0.24)',
    backgroundColor: 'rgba(255,255,255,0.86)',
  },
  layer: { position: 'absolute', inset: 0, pointerEvents: 'none' },
  ring: { borderRadius: RADIUS - 1, borderWidth: 1, borderColor: 'rgba(255,255,255,0.35)' },
  litEdges: {
    borderTopWidth: HAIRLINE,
    borderTopColor: 'rgba(255,255,255,0.9)',
    borderBottomWidth: HAIRLINE,
    borderBottomColor: 'rgba(90,100,130,0.08)',
  },
});
