/*
 * Frames the content of one trader card with a glass surface, a green glow and a width that
 * depends on the variant. The content is the same whether or not the card can be pressed; a
 * handler merely wraps it in a pressable link. The skeleton is built on the same shell, so that it
 * takes up the same frame while loading.
 */
import clsx from 'clsx';
import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { useIsDarkMode } from '@/shell/ui-kit/theme';

import { CardPressable, type CardVariant } from '../kit/CardPressable';
import { HomeGlassSurface } from '../kit/HomeGlassSurface';

/**
 * The fixed width of a card in the `multi` variant; a single card takes the full width instead.
 */
export const GURU_CARD_WIDTH_MULTI = 248;

interface GuruCardShellProps {
  variant: CardVariant;
  /**
   * Without it the card is plain content, with neither a link role nor a press area.
   */
  onPress?: () => void;
  children?: ReactNode;
}

/** The frame of one star trader. */
export function GuruCardShell({ variant, onPress, children }: GuruCardShellProps) {
  const isDark = useIsDarkMode();
  const isMulti = variant === 'multi';
  // Built once and placed in either branch below. The glow runs from the top right corner towards
  // the lower left and is transparent before it gets there; it stands before the children, so they
  // paint over it. `grow` here and on the pressable lets the surface fill a frame that is taller
  // than its content.
  const surface = (
    <HomeGlassSurface
      isDark={isDark}
      borderRadius={22}
      className="grow"
      contentClassName={clsx('grow gap-3 pt-4', isMulti ? 'px-[14px] pb-[14px]' : 'px-4 pb-4')}
    >
      <LinearGradient
        colors={[isDark ? 'rgba(29,185,106,0.12)' : 'rgba(29,185,106,0.14)', 'transparent']}
        start={{ x: 1, y: 0 }}
        end={{ x: 0.35, y: 0.55 }}
        style={[StyleSheet.absoluteFill, styles.untouchable]}
      />
      {children}
    </HomeGlassSurface>
  );

  return (
    <View style={isMulti ? styles.multi : styles.single}>
      {onPress ? (
        // A link, because the card holds a button and buttons do not nest.
        <CardPressable role="link" onPress={onPress} className="grow">
          {surface}
        </CardPressable>
      ) : (
        surface
      )}
    </View>
  );
}

/**
 * Passes no `onPress`, so a placeholder cannot be pressed. Padding and width come from the shell
 * and need no copy here.
 */
export function GuruSkeleton({ variant }: { variant: CardVariant }) {
  return (
    <GuruCardShell variant={variant}>
      <View aria-busy className="gap-3 opacity-70">
        <View className="flex-row items-center gap-3">
          <View className="h-[42px] w-[42px] rounded-full bg-skeleton" />
          <View className="gap-1.5">
            <View className="h-4 w-24 rounded-[4px] bg-skeleton" />
            <View className="h-5 w-20 rounded-[4px] bg-skeleton" />
          </View>
        </View>
        <View className="h-12 rounded-[10px] bg-skeleton" />
        <View className="h-9 rounded-[11px] bg-skeleton" />
      </View>
    </GuruCardShell>
  );
}

/**
 * `flexShrink: 0` keeps a card at its 248 points in a row that is too narrow for all of them,
 * instead of squeezing it.
 */
const styles = StyleSheet.create({
  single: { width: '100%' },
  multi: { width: GURU_CARD_WIDTH_MULTI, flexShrink: 0 },
  untouchable: { pointerEvents: 'none' },
});
