import clsx from 'clsx';
import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewProps, type ViewStyle } from 'react-native';

interface SurfaceProps extends ViewProps {
  children?: ReactNode;
  isDark?: boolean;
  /** A stronger halo. */
  elevated?: boolean;
  /** Raises the card above its halo. */
  elevatedLift?: boolean;
  focusHighlight?: boolean;
  proModeEnabled?: boolean;
  borderRadius?: number;
  /** Accepted for callers that ask for it: the look comes from the gradient alone. */
  blurIntensity?: number;
  contentClassName?: string;
  contentStyle?: StyleProp<ViewStyle>;
  showBorder?: boolean;
}

const GLOW = {
  pro: { border: 'rgba(58, 104, 255, 0.32)', from: 'rgba(58,104,255,0)', to: 'rgba(58,104,255,0.108)' },
  focus: { border: 'rgba(255,255,255,1)', from: 'rgba(255,255,255,0)', to: 'rgba(255,255,255,0.4)' },
  plain: { border: 'rgba(255,255,255,0.7)', from: 'rgba(255,255,255,0)', to: 'rgba(255,255,255,0.3)' },
} as const;
const DARK_BORDER = 'rgba(255,255,255,0.12)';

const BODY = {
  light: ['rgba(255,255,255,0.97)', 'rgba(255,255,255,0.82)'],
  dark: ['rgba(44,44,46,0.97)', 'rgba(28,28,30,0.9)'],
} as const;

const TOP = { x: 0, y: 0 };
const BOTTOM = { x: 0, y: 1 };

/** The rounded, translucent card of the composer and its panel. */
export function Surface({
  children,
  isDark = false,
  elevated = false,
  elevatedLift = false,
  focusHighlight = false,
  proModeEnabled = false,
  style,
  borderRadius = 20,
  blurIntensity: _blurIntensity,
  className,
  contentClassName = '',
  contentStyle,
  showBorder = true,
  ...rest
}: SurfaceProps) {
  const state = proModeEnabled ? 'pro' : focusHighlight ? 'focus' : 'plain';
  const { border, from, to } = GLOW[state];
  const isPlainDark = isDark && !proModeEnabled;
  const haloStrength = elevated ? 2 : 1;

  return (
    <View {...rest} className={className} style={[style, { overflow: 'visible' }]}>
      {!proModeEnabled && (
        <>
          <View
            style={[
              styles.outerHalo,
              { borderRadius: borderRadius + 4, backgroundColor: `rgba(0,0,0,${0.006 * haloStrength})` },
            ]}
          />
          <View
            style={[
              styles.innerHalo,
              { borderRadius: borderRadius + 2, backgroundColor: `rgba(0,0,0,${0.0035 * haloStrength})` },
            ]}
          />
        </>
      )}
      <View style={elevatedLift && styles.lifted}>
        <View style={[StyleSheet.absoluteFill, styles.background, { borderRadius }]}>
          <LinearGradient
            colors={isDark ? BODY.dark : BODY.light}
            start={TOP}
            end={{ x: 1, y: 1 }}
            style={StyleSheet.absoluteFill}
          />
          {!isDark && (
            <LinearGradient
              colors={['#FFFFFF', 'rgba(255,255,255,0)']}
              start={TOP}
              end={BOTTOM}
              style={styles.highlight}
            />
          )}
          {!isPlainDark && <LinearGradient colors={[from, to]} start={TOP} end={BOTTOM} style={styles.glow} />}
          {showBorder && (
            <View
              style={[
                StyleSheet.absoluteFill,
                { borderRadius, borderWidth: 1, borderColor: isPlainDark ? DARK_BORDER : border },
              ]}
            />
          )}
        </View>
        <View className={clsx('relative', contentClassName)} style={contentStyle}>
          {children}
        </View>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  outerHalo: { position: 'absolute', top: -2, right: -4, bottom: -5, left: -4, pointerEvents: 'none' },
  innerHalo: { position: 'absolute', top: -1, right: -2, bottom: -3, left: -2, pointerEvents: 'none' },
  lifted: { transform: [{ translateY: -2 }] },
  background: { overflow: 'hidden', pointerEvents: 'none' },
  highlight: { position: 'absolute', top: 0, right: 0, left: 0, height: 5, opacity: 0.95 },
  glow: { position: 'absolute', right: 0, bottom: 0, left: 0, height: 6 },
});
