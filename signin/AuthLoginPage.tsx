import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { type ScrollViewProps, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';

import { FORM_MAX_WIDTH, useContentFrame } from '@/shell/ui-kit/contentFrame';
import { KeyboardScroll } from '@/shell/ui-kit/KeyboardScroll';

import { AUTH_HORIZONTAL_PAD } from './layout';

const GRID_STEP = 28;
const GRID_OFFSETS = Array.from({ length: 14 }, (_, index) => index * GRID_STEP);

function Grid() {
  return (
    <View style={[StyleSheet.absoluteFill, styles.grid]}>
      {GRID_OFFSETS.map((top) => (
        <View key={`row-${top}`} style={[styles.gridRow, { top }]} />
      ))}
      {GRID_OFFSETS.map((left) => (
        <View key={`column-${left}`} style={[styles.gridColumn, { left }]} />
      ))}
      <LinearGradient
        colors={['rgba(255,255,255,0)', 'rgba(255,255,255,0.55)', 'rgba(255,255,255,1)']}
        locations={[0, 0.45, 0.7]}
        style={StyleSheet.absoluteFill}
      />
    </View>
  );
}

export const AuthLoginBackground = ({ children }: { children?: ReactNode }) => (
  <View className="flex-1">
    <View style={[StyleSheet.absoluteFill, styles.untouchable]}>
      <LinearGradient
        colors={['#ffffff', '#f6f6f8', '#eeeeF2']}
        locations={[0, 0.46, 1]}
        start={{ x: 0, y: 0 }}
        end={{ x: 1, y: 1 }}
        style={StyleSheet.absoluteFill}
      />
      <Grid />
      <View style={styles.rim} />
    </View>
    <View className="flex-1">{children}</View>
  </View>
);

interface AuthLoginPageFrameProps {
  /** Space for the transparent header. */
  headerInset: number;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** The column of a form screen. Taps beside its controls reach what lies behind. */
export function AuthLoginPageFrame({ headerInset, style, children }: AuthLoginPageFrameProps) {
  const { left, right } = useContentFrame(FORM_MAX_WIDTH);
  return (
    <View style={[styles.frame, style]}>
      {headerInset > 0 && <View style={[styles.untouchable, { height: headerInset }]} />}
      <View
        style={[styles.frame, { marginLeft: left + AUTH_HORIZONTAL_PAD, marginRight: right + AUTH_HORIZONTAL_PAD }]}
      >
        {children}
      </View>
    </View>
  );
}

/** The frame, clear of the system's bar at the bottom. */
export const AuthLoginPage = (props: AuthLoginPageFrameProps) => (
  <SafeAreaView edges={['bottom']} style={styles.frame}>
    <AuthLoginPageFrame {...props} />
  </SafeAreaView>
);

/** The content of the page where the window may be too small for it. */
export const AuthFormScroll = ({ contentContainerStyle, ...props }: ScrollViewProps) => (
  <KeyboardScroll
    contentContainerStyle={[styles.form, contentContainerStyle]}
    showsVerticalScrollIndicator={false}
    bounces={false}
    style={styles.formScroll}
    {...props}
  />
);

const styles = StyleSheet.create({
  untouchable: { pointerEvents: 'none' },
  grid: { overflow: 'hidden', opacity: 0.28 },
  gridRow: { position: 'absolute', left: 0, right: 0, height: 1, backgroundColor: 'rgba(0,0,0,0.028)' },
  gridColumn: { position: 'absolute', top: 0, bottom: 0, width: 1, backgroundColor: 'rgba(0,0,0,0.018)' },
  rim: {
    position: 'absolute',
    inset: 8,
    borderRadius: 34,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: 'rgba(255,255,255,0.78)',
  },
  frame: { flex: 1, pointerEvents: 'box-none' },
  form: { flexGrow: 1 },
  formScroll: { overflow: 'visible' },
});
