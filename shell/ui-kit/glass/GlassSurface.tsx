import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewProps, type ViewStyle } from 'react-native';

const LIGHT = { fill: '#FFFFFF', border: 'rgba(0,0,0,0.06)' };
const DARK = { fill: '#2C2C2E', border: 'rgba(255,255,255,0.12)' };
const CONTENT: ViewStyle = { position: 'relative', zIndex: 10 };

export interface GlassSurfaceProps extends ViewProps {
  children?: ReactNode;
  isDark?: boolean;
  borderRadius?: number;
  showBorder?: boolean;
  contentClassName?: string;
  contentStyle?: StyleProp<ViewStyle>;
  /** Taken where the system has a glass material; the app's own surface is opaque. */
  preferNativeLiquidGlass?: boolean;
  blurIntensity?: number;
}

/** The rounded surface of cards, bubbles and panels. */
export function GlassSurface({
  children,
  isDark = false,
  borderRadius = 20,
  showBorder = true,
  style,
  contentClassName,
  contentStyle,
  preferNativeLiquidGlass: _preferNativeLiquidGlass,
  blurIntensity: _blurIntensity,
  ...rest
}: GlassSurfaceProps) {
  const { fill, border } = isDark ? DARK : LIGHT;
  return (
    <View collapsable={false} {...rest} style={[{ borderRadius, backgroundColor: fill, overflow: 'hidden' }, style]}>
      {showBorder && (
        <View
          style={[
            StyleSheet.absoluteFill,
            { pointerEvents: 'none', borderRadius, borderWidth: 1, borderColor: border },
          ]}
        />
      )}
      <View className={contentClassName} style={[CONTENT, contentStyle]}>
        {children}
      </View>
    </View>
  );
}
