import { useEffect, useMemo, useState } from 'react';
import { type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import Animated, { cancelAnimation, Easing, useAnimatedStyle, useSharedValue } from 'react-native-reanimated';

import { after, glide } from '@/onboarding/motion';
import { useContentWidth } from '@/shell/ui-kit/contentFrame';

import { CARD_RADIUS } from '../look';
import { createBurst, type Particle, particleOpacity, squareStyle } from './sparks';

const FLIGHT = Easing.bezier(0.16, 1, 0.3, 1);

/** How long a burst is kept; its last particle has faded a little earlier. */
export const getVeltaProParticleDurationMs = () => 2190;

function FlyingParticle({ particle }: { particle: Particle }) {
  const { left, bottom, dx, rise, spin, delayMs, durationMs } = particle;
  const progress = useSharedValue(0);
  useEffect(() => {
    progress.set(0);
    progress.set(after(delayMs, glide(1, durationMs, FLIGHT)));
    return () => cancelAnimation(progress);
  }, [progress, delayMs, durationMs]);

  const flying = useAnimatedStyle(() => {
    const part = progress.get();
    return {
      opacity: particleOpacity(part),
      transform: [
        { translateX: dx * part },
        { translateY: rise * part },
        { scale: 0.7 - 0.34 * part },
        { rotate: `${spin * part}deg` },
      ],
    };
  });
  return <Animated.View style={[squareStyle(particle), { left, bottom }, flying]} />;
}

function Burst({ width }: { width: number }) {
  const particles = useMemo(() => createBurst(width), [width]);
  return particles.map((particle) => <FlyingParticle key={particle.id} particle={particle} />);
}

/** The burst over the card after a successful submission. It plays with reduced motion too. */
export function VeltaProSubmitParticles({ active, burstKey }: { active: boolean; burstKey: number }) {
  const estimate = Math.max(280, useContentWidth() - 40);
  const [width, setWidth] = useState(estimate);
  function correctWidth({ nativeEvent: { layout } }: LayoutChangeEvent) {
    if (layout.width > 0 && Math.abs(layout.width - width) > 1) setWidth(layout.width);
  }

  if (!active) return null;
  return (
    <View
      testID="velta-pro-particles"
      pointerEvents="none"
      onLayout={correctWidth}
      style={[StyleSheet.absoluteFill, { zIndex: 40, overflow: 'hidden', borderRadius: CARD_RADIUS }]}
    >
      <Burst key={burstKey} width={width} />
    </View>
  );
}
