import type { ComponentType, ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { pressOnce } from '@/shell/ui-kit/PressShield';

import { ATTACH_UI } from '../attachUi';
import { AlbumOptionIcon, CameraOptionIcon, FileOptionIcon } from './glyphs';

const { optionMinHeight, iconSize, iconRadius } = ATTACH_UI.panel;
const RADIUS = 15;

interface OptionCardProps {
  label: string;
  isDark?: boolean;
  onPress: () => void;
}

export const optionInk = (isDark = false) =>
  isDark
    ? { label: 'rgba(255,255,255,0.86)', icon: 'rgba(255,255,255,0.74)' }
    : { label: 'rgba(16,18,24,0.78)', icon: 'rgba(16,18,24,0.66)' };

export function ChatAttachOptionCardShell({
  label,
  isDark,
  onPress,
  children,
}: OptionCardProps & { children: ReactNode }) {
  const styles = attachOptionCardStyles;
  return (
    <View style={styles.cell}>
      <Pressable
        role="button"
        accessibilityLabel={label}
        // The panel closes, and the composer's buttons come back to this place.
        onPress={pressOnce(onPress)}
        style={({ pressed }) => [styles.pressable, pressed && styles.pressed]}
      >
        <View style={styles.outerHalo} />
        <View style={styles.innerHalo} />
        <View style={[styles.card, isDark && styles.darkCard]}>
          <View style={styles.iconTile}>{children}</View>
          <Text numberOfLines={1} allowFontScaling={false} style={[styles.label, { color: optionInk(isDark).label }]}>
            {label}
          </Text>
        </View>
      </Pressable>
    </View>
  );
}

const optionCard = (Glyph: ComponentType<{ color: string }>) =>
  function OptionCard(props: OptionCardProps) {
    return (
      <ChatAttachOptionCardShell {...props}>
        <Glyph color={optionInk(props.isDark).icon} />
      </ChatAttachOptionCardShell>
    );
  };

export const ChatAttachCameraCard = optionCard(CameraOptionIcon);
export const ChatAttachAlbumCard = optionCard(AlbumOptionIcon);
export const ChatAttachFileCard = optionCard(FileOptionIcon);

const halo = (reach: number, backgroundColor: string) =>
  ({
    position: 'absolute',
    top: -reach,
    right: -reach,
    bottom: -reach,
    left: -reach,
    borderRadius: RADIUS + reach,
    backgroundColor,
    pointerEvents: 'none',
  }) as const;

export const attachOptionCardStyles = StyleSheet.create({
  cell: { flexGrow: 1, flexShrink: 1, flexBasis: 0, minWidth: 0, height: optionMinHeight },
  pressable: { flex: 1 },
  pressed: { opacity: 0.88 },
  outerHalo: halo(3, 'rgba(16,18,24,0.012)'),
  innerHalo: halo(1.5, 'rgba(16,18,24,0.024)'),
  card: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 5,
    overflow: 'hidden',
    borderRadius: RADIUS,
    backgroundColor: '#FFFFFF',
  },
  darkCard: { backgroundColor: '#3A3A3C' },
  iconTile: { width: iconSize, height: iconSize, borderRadius: iconRadius, backgroundColor: 'rgba(16,18,24,0.06)' },
  label: {
    width: '100%',
    fontSize: 11,
    lineHeight: 14,
    fontWeight: '500',
    textAlign: 'center',
    includeFontPadding: false,
  },
});
