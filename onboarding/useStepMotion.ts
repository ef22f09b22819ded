import { useLayoutEffect } from 'react';
import { cancelAnimation, useSharedValue } from 'react-native-reanimated';

import { useLatest } from '@/service/utils/useLatest';

import { glide, SETTLE } from './motion';

const ENTER = { offset: 10, duration: 340 };
const LEAVE = { offset: -6, duration: 180 };

/** Opacity and vertical offset of the step's content: each step enters by itself, and leaves when told to. */
export function useStepMotion(step: number, reducedMotion: boolean) {
  const fade = useSharedValue(1);
  const slide = useSharedValue(0);
  const reduced = useLatest(reducedMotion);

  useLayoutEffect(() => {
    fade.set(reducedMotion ? 1 : 0);
    slide.set(reducedMotion ? 0 : ENTER.offset);
    if (reducedMotion) return;
    fade.set(glide(1, ENTER.duration));
    slide.set(glide(0, ENTER.duration, SETTLE));
    return () => [fade, slide].forEach((value) => cancelAnimation(value));
  }, [step, reducedMotion, fade, slide]);

  const leave = async () => {
    if (reduced.current) return;
    fade.set(glide(0, LEAVE.duration));
    slide.set(glide(LEAVE.offset, LEAVE.duration));
    await new Promise((resolve) => setTimeout(resolve, LEAVE.duration));
  };

  const restore = () => {
    fade.set(1);
    slide.set(0);
  };

  return { fade, slide, leave, restore };
}
