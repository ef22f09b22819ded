import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, withRepeat } from 'react-native-reanimated';

import { absoluteFillObject } from '@/service/utils/absoluteFillObject';

import { after, ALWAYS, EASE_IN_OUT, glide, SETTLE, useGlide, usePlay, useReplay } from '../motion';
import { Mascot } from './Mascot';
import { SceneArt } from './scenes';

interface Frame {
  x: number;
  y: number;
  scale: number;
}

const WIDE: Frame = { x: 32, y: -16, scale: 0.46875 };
const MIDDLE: Frame = { x: 37, y: -18, scale: 0.4375 };
const NARROW: Frame = { x: 37.5, y: -19.5, scale: 0.421875 };

/** Where the mascot goes while a scene plays: from the middle of the box to the scene's upper right. */
export const COMPANION_SCENE_FRAMES: Record<string, Frame> = {
  beginner: WIDE,
  intermediate: MIDDLE,
  expert: NARROW,
  pro: NARROW,
  long_term: WIDE,
  swing: MIDDLE,
  day_trade: NARROW,
};

const restingFrame = (compact: boolean, recessed: boolean): Frame => ({
  x: 0,
  y: (compact ? 4 : 0) + (recessed ? 4 : 0),
  scale: (compact ? 0.875 : 1) * (recessed ? 0.75 : 1),
});

interface CompanionProps {
  scene?: string;
  reducedMotion?: boolean;
  compact?: boolean;
  /** Sinks out of sight, unless a scene plays. */
  recessed?: boolean;
}

/** The floating mascot, which moves aside for the scene of an answer. */
export function Companion({ scene = '', reducedMotion = false, compact = false, recessed = false }: CompanionProps) {
  const sceneFrame = COMPANION_SCENE_FRAMES[scene];
  const hasScene = sceneFrame !== undefined;
  const sceneKey = scene === 'pro' ? 'expert' : scene;
  const target = sceneFrame ?? restingFrame(compact, recessed);
  const moveMs = reducedMotion ? 0 : 620;

  const x = useGlide(target.x, hasScene ? moveMs : 0, SETTLE);
  const y = useGlide(target.y, moveMs, SETTLE, (sceneFrame ?? restingFrame(compact, false)).y);
  const scale = useGlide(target.scale, moveMs, SETTLE);
  const opacity = useGlide(recessed && !hasScene ? 0 : 1, reducedMotion ? 0 : 220, EASE_IN_OUT);
  const float = usePlay(() => withRepeat(glide(1, 2500), -1, true, undefined, ALWAYS), reducedMotion, 0);
  const reveal = useReplay(() => after(90, glide(1, 320)), [sceneKey, compact, recessed].join(), reducedMotion);
  const lift = hasScene || recessed ? 2 : 4;

  const mascotMotion = useAnimatedStyle(() => ({
    opacity: opacity.get(),
    transform: [
      { translateX: x.get() },
      { translateY: y.get() - lift * float.get() },
      { scale: scale.get() },
      { rotate: `${4 * float.get() - 2}deg` },
    ],
  }));
  const sceneMotion = useAnimatedStyle(() => ({
    opacity: reveal.get(),
    transform: [{ translateY: 6 * (1 - reveal.get()) }, { scale: 0.9 + 0.1 * reveal.get() }],
  }));

  return (
    <View style={styles.box}>
      <Animated.View style={[absoluteFillObject, sceneMotion]}>
        {hasScene && <SceneArt key={sceneKey} scene={sceneKey} reducedMotion={reducedMotion} />}
      </Animated.View>
      <Animated.View style={[styles.mascot, mascotMotion]}>
        <Mascot size={64} />
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  box: { width: 112, height: 64 },
  mascot: { position: 'absolute', left: 24, top: 0 },
});
