import { memo, useCallback, useEffect, useState, useSyncExternalStore } from 'react';
import { AppState, StyleSheet, View } from 'react-native';
import Animated, { Easing, useAnimatedStyle } from 'react-native-reanimated';

import { useGlide, useReducedMotionSetting } from '@/onboarding/motion';
import { useIsScreenFocused } from '@/shell/ui-kit/useIsScreenFocused';

import { createPixel, type Pixel, pixelOpacity, squareStyle } from './sparks';

const FIRST_PIXELS = 14;
const FIRST_PIXELS_STEP_MS = 150;
const SPAWN_EVERY_MS = 240;
const MOST_PIXELS = 36;
const RISE = 110;

const RisingPixel = memo(function RisingPixel({ pixel, onDone }: { pixel: Pixel; onDone: (id: number) => void }) {
  const progress = useGlide(1, pixel.durationMs, Easing.linear, 0);
  useEffect(() => {
    const timer = setTimeout(() => onDone(pixel.id), pixel.durationMs);
    return () => clearTimeout(timer);
  }, [pixel, onDone]);

  const rising = useAnimatedStyle(() => ({
    opacity: pixelOpacity(progress.get()),
    transform: [{ translateY: -RISE * progress.get() }, { scale: 1 - 0.6 * progress.get() }],
  }));
  return <Animated.View style={[squareStyle(pixel), { left: `${pixel.left}%`, bottom: `${pixel.bottom}%` }, rising]} />;
});

function PixelLayer() {
  const [pixels, setPixels] = useState<Pixel[]>([]);
  const remove = useCallback((id: number) => setPixels((live) => live.filter((pixel) => pixel.id !== id)), []);

  useEffect(() => {
    function spawn() {
      const pixel = createPixel();
      setPixels((live) => [...live, pixel].slice(-MOST_PIXELS));
    }
    const first = Array.from({ length: FIRST_PIXELS }, (_, index) => setTimeout(spawn, index * FIRST_PIXELS_STEP_MS));
    const further = setInterval(spawn, SPAWN_EVERY_MS);
    return () => {
      first.forEach((timer) => clearTimeout(timer));
      clearInterval(further);
    };
  }, []);

  return (
    <View testID="velta-pro-pixels" pointerEvents="none" style={StyleSheet.absoluteFill}>
      {pixels.map((pixel) => (
        <RisingPixel key={pixel.id} pixel={pixel} onDone={remove} />
      ))}
    </View>
  );
}

function onAppStateChange(notify: () => void) {
  const subscription = AppState.addEventListener('change', notify);
  return () => subscription.remove();
}
const isInBackground = () => AppState.currentState === 'background';

/** Small glowing squares that float up behind the front face. They rest while nobody can see them. */
export function VeltaProRisePixels({ active = true }: { active?: boolean }) {
  const focused = useIsScreenFocused();
  const inBackground = useSyncExternalStore(onAppStateChange, isInBackground);
  const reducedMotion = useReducedMotionSetting();
  return active && focused && !inBackground && !reducedMotion ? <PixelLayer /> : null;
}
