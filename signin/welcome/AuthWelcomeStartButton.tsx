import { LinearGradient } from 'expo-linear-gradient';
import { useEffect } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withSequence,
  withTiming,
} from 'react-native-reanimated';

import { AUTH_FONT, AUTH_TYPE, authTextStyle } from '../tokens';
import { AUTH_WELCOME, AUTH_WELCOME_CTA, AUTH_WELCOME_TIMING } from './welcomeLook';

const PILL_HEIGHT = 2 * AUTH_WELCOME.ctaPadV + AUTH_WELCOME.ctaFontSize + 4;
const RADIUS = PILL_HEIGHT / 2;
const PRESS = { duration: 200, easing: Easing.bezier(0.25, 0.46, 0.45, 0.94) };
/** Where the glow goes, and the share of its period that this takes. */
const GLOW_LEGS = [
  [1, 0.45],
  [0.68, 0.23],
  [0, 0.32],
] as const;
const DIAGONAL = { start: { x: 0, y: 0 }, end: { x: 1, y: 1 } };

const {
  androidFrostColors,
  baseTint,
  depthBottomColors,
  depthTopColors,
  glassDiagonalColors,
  glassDiagonalLocations,
  specularColors,
  specularLocations,
} = AUTH_WELCOME_CTA;

function GlowBand() {
  const glow = useSharedValue(0);
  useEffect(() => {
    const legs = GLOW_LEGS.map(([to, share]) =>
      withTiming(to, { duration: share * AUTH_WELCOME_TIMING.liquidButtonGlow, easing: Easing.inOut(Easing.ease) }),
    );
    glow.set(withRepeat(withSequence(...legs), -1));
  }, [glow]);
  const moved = useAnimatedStyle(() => {
    const t = glow.get();
    return {
      opacity: 0.38 + 0.18 * t,
      transform: [{ translateX: `${-10 + 20 * t}%` }, { rotate: `${6 - 12 * t}deg` }, { scale: 1 + 0.05 * t }],
    };
  });
  return (
    <Animated.View style={[styles.glowBand, moved]}>
      <LinearGradient
        colors={[
          'rgba(255,255,255,0.54)',
          'rgba(255,255,255,0.16)',
          'rgba(255,255,255,0)',
          'rgba(160,220,255,0.28)',
          'rgba(160,220,255,0)',
        ]}
        locations={[0, 0.18, 0.38, 0.5, 1]}
        start={{ x: 0, y: 0 }}
        end={{ x: 1, y: 0 }}
        style={StyleSheet.absoluteFill}
      />
    </Animated.View>
  );
}

/** The layers of the glass, from the bottom. */
const Glass = () => (
  <View style={[StyleSheet.absoluteFill, { pointerEvents: 'none' }]}>
    <LinearGradient
      colors={androidFrostColors}
      locations={[0, 0.42, 1]}
      {...DIAGONAL}
      style={StyleSheet.absoluteFill}
    />
    <View style={[StyleSheet.absoluteFill, { backgroundColor: baseTint }]} />
    <LinearGradient
      colors={glassDiagonalColors}
      locations={glassDiagonalLocations}
      {...DIAGONAL}
      style={StyleSheet.absoluteFill}
    />
    <LinearGradient
      colors={specularColors}
      locations={specularLocations}
      start={{ x: 0.28, y: 0 }}
      end={{ x: 0.82, y: 1 }}
      style={[StyleSheet.absoluteFill, { opacity: 0.78 }]}
    />
    <LinearGradient colors={depthTopColors} locations={[0, 0.44, 1]} style={StyleSheet.absoluteFill} />
    <LinearGradient
      colors={depthBottomColors}
      start={{ x: 0.5, y: 0.55 }}
      end={{ x: 0.5, y: 1 }}
      style={StyleSheet.absoluteFill}
    />
    <GlowBand />
    <View style={styles.ring} />
    <View style={styles.topEdge} />
  </View>
);

export function AuthWelcomeStartButton({ label, onPress }: { label: string; onPress: () => void }) {
  const press = useSharedValue(0);
  const pressed = useAnimatedStyle(() => ({
    transform: [{ scale: 1 - press.get() * (1 - AUTH_WELCOME.ctaPressScale) }],
  }));
  return (
    <Pressable
      role="button"
      aria-label={label}
      android_ripple={{ color: 'rgba(255,255,255,0.08)', borderless: false }}
      onPressIn={() => press.set(withTiming(1, PRESS))}
      onPressOut={() => press.set(withTiming(0, PRESS))}
      onPress={onPress}
      style={styles.button}
    >
      <Animated.View style={[styles.pill, pressed]}>
        <Glass />
        <Text style={styles.label}>{label}</Text>
      </Animated.View>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: { width: '100%', borderRadius: RADIUS },
  pill: {
    minHeight: PILL_HEIGHT,
    justifyContent: 'center',
    borderRadius: RADIUS,
    backgroundColor: baseTint,
    overflow: 'hidden',
    elevation: 8,
  },
  glowBand: { position: 'absolute', top: '-55%', bottom: '-55%', left: '-18%', right: '-18%' },
  ring: {
    ...StyleSheet.absoluteFill,
    borderRadius: RADIUS,
    borderWidth: AUTH_WELCOME_CTA.borderWidth,
    borderColor: AUTH_WELCOME_CTA.borderColor,
  },
  topEdge: {
    position: 'absolute',
    top: 0,
    left: RADIUS,
    right: RADIUS,
    height: StyleSheet.hairlineWidth,
    backgroundColor: AUTH_WELCOME_CTA.rimHighlightColor,
  },
  label: {
    ...authTextStyle(AUTH_FONT.sansSemibold, AUTH_TYPE.welcomeCta),
    paddingVertical: AUTH_WELCOME.ctaPadV,
    textAlign: 'center',
    color: AUTH_WELCOME_CTA.labelColor,
    textShadowColor: AUTH_WELCOME_CTA.labelShadow,
    textShadowOffset: { width: 0, height: 1 },
    textShadowRadius: 8,
    includeFontPadding: false,
  },
});
