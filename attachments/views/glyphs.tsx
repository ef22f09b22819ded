import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { Easing, useAnimatedStyle } from 'react-native-reanimated';

import { type IconProps, LineIcon, lineIcon } from '@/shell/ui-kit/icons';

import { ATTACH_UI } from '../attachUi';
import { useOpenProgress } from './useOpenProgress';

const { iconGlyph } = ATTACH_UI.panel;
const BOX_UNITS = 24;
const OPTION_STROKE = 2.1;
const TURN = { duration: 240, easing: Easing.bezier(0.16, 1, 0.3, 1) };

/** Turns into an oblique cross while `open`. */
export function PlusIcon({ color, open }: { color: string; open: boolean }) {
  const progress = useOpenProgress(open, TURN);
  const turned = useAnimatedStyle(() => ({ transform: [{ rotate: `${45 * progress.get()}deg` }] }));
  return (
    <Animated.View style={turned}>
      <LineIcon d="M12 5v14M5 12h14" color={color} size={18} strokeWidth={2.2} />
    </Animated.View>
  );
}

export const CloseIcon = lineIcon('M6 6l12 12M18 6L6 18', { size: 12, strokeWidth: 2.5 });

export const RetryIcon = lineIcon(
  'M3 12a9 9 0 0 1 15.4-6.4L21 8.2M21 3.4v4.8h-4.8M21 12a9 9 0 0 1-15.4 6.4L3 15.8M3 20.6v-4.8h4.8',
  { size: 21, strokeWidth: 2.15 },
);

const shifted = (units: number, size: number) =>
  units === 0 ? undefined : { transform: [{ translateX: (units * size) / BOX_UNITS }] };

/** Centres a glyph over its tile. One that looks off-centre is moved right by `opticalX` units of its box. */
export const GlyphSlot = ({ children, opticalX = 0 }: { children: ReactNode; opticalX?: number }) => (
  <View style={[StyleSheet.absoluteFill, styles.slot, shifted(opticalX, iconGlyph)]}>{children}</View>
);

const CAMERA =
  'M4 7h3l2-3h6l2 3h3a2 2 0 0 1 2 2v9a2 2 0 0 1-2 2H4a2 2 0 0 1-2-2V9a2 2 0 0 1 2-2zM8.5 13a3.5 3.5 0 1 0 7 0 3.5 3.5 0 1 0-7 0';
const ALBUM =
  'M5 5h14a2 2 0 0 1 2 2v10a2 2 0 0 1-2 2H5a2 2 0 0 1-2-2V7a2 2 0 0 1 2-2zM7 10a1.5 1.5 0 1 0 3 0 1.5 1.5 0 1 0-3 0M21 15.5L16 11 6 19';
const PAGE = 'M13.5 2H7a2 2 0 0 0-2 2v16a2 2 0 0 0 2 2h10a2 2 0 0 0 2-2V7.5zM13.5 2v5.5H19';
const PAGE_SHIFT = 0.5;

export const CameraOptionIcon = ({ color }: { color: string }) => (
  <GlyphSlot>
    <LineIcon d={CAMERA} color={color} size={iconGlyph} strokeWidth={OPTION_STROKE} />
  </GlyphSlot>
);

export const AlbumOptionIcon = ({ color }: { color: string }) => (
  <GlyphSlot opticalX={0.4}>
    <LineIcon d={ALBUM} color={color} size={iconGlyph} strokeWidth={OPTION_STROKE} />
  </GlyphSlot>
);

/** At any size but the panel's it stands on its own, without the slot. */
export function FileOptionIcon({ color, size = iconGlyph }: IconProps) {
  const page = <LineIcon d={PAGE} color={color} size={size} strokeWidth={OPTION_STROKE} />;
  if (size === iconGlyph) return <GlyphSlot opticalX={PAGE_SHIFT}>{page}</GlyphSlot>;
  return <View style={shifted(PAGE_SHIFT, size)}>{page}</View>;
}

const styles = StyleSheet.create({ slot: { alignItems: 'center', justifyContent: 'center', pointerEvents: 'none' } });
