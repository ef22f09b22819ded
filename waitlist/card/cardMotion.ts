import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { Easing, useSharedValue } from 'react-native-reanimated';

import { after, glide } from '@/onboarding/motion';

import { VELTA_PRO_MOTION } from '../fields';

const OPENING = { turnMs: VELTA_PRO_MOTION.flipMs, heightMs: VELTA_PRO_MOTION.heightMs, untouchableMs: 280 };
const CLOSING = { turnMs: 520, heightMs: 260, untouchableMs: 520 };
const HEIGHT_WAIT_MS = 320;
const FRONT_FADE_OUT_MS = 120;
const FRONT_FADE_IN_MS = 140;
const BACK_FADE_MS = 180;
const BACK_FADE_IN_DELAY_MS = 100;

export const VELTA_PRO_CLOSE_SETTLE_MS = HEIGHT_WAIT_MS + CLOSING.heightMs;
export const BACK_DEGREES = -180;

const TURN = Easing.bezier(...VELTA_PRO_MOTION.easing);
const FADE = Easing.inOut(Easing.quad);

type CardFace = 'front' | 'back';

/** The card's rotation in degrees, and the two opacities that alone decide which face is seen. */
export function useCardTurn(flipped: boolean, reducedMotion: boolean) {
  const rotation = useSharedValue(flipped ? BACK_DEGREES : 0);
  const frontOpacity = useSharedValue(flipped ? 0 : 1);
  const backOpacity = useSharedValue(flipped ? 1 : 0);

  useEffect(() => {
    if (reducedMotion) {
      rotation.set(flipped ? BACK_DEGREES : 0);
      frontOpacity.set(flipped ? 0 : 1);
      backOpacity.set(flipped ? 1 : 0);
    } else if (flipped) {
      rotation.set(glide(BACK_DEGREES, OPENING.turnMs, TURN));
      frontOpacity.set(glide(0, FRONT_FADE_OUT_MS, FADE));
      backOpacity.set(after(BACK_FADE_IN_DELAY_MS, glide(1, BACK_FADE_MS, FADE)));
    } else {
      rotation.set(glide(0, CLOSING.turnMs, TURN));
      frontOpacity.set(glide(1, FRONT_FADE_IN_MS, FADE));
      backOpacity.set(glide(0, BACK_FADE_MS, FADE));
    }
  }, [flipped, reducedMotion, rotation, frontOpacity, backOpacity]);

  return { rotation, frontOpacity, backOpacity };
}

/** The face that takes touches: none while the card turns. */
export function useInteractiveFace(
  flipped: boolean,
  reducedMotion: boolean,
  onTurnedBack: () => void,
): CardFace | null {
  const [turn, setTurn] = useState({ flipped, underWay: false });
  if (turn.flipped !== flipped || (turn.underWay && reducedMotion)) setTurn({ flipped, underWay: !reducedMotion });

  const endTurn = useEffectEvent(() => {
    setTurn({ flipped, underWay: false });
    if (!flipped) onTurnedBack();
  });
  useEffect(() => {
    if (!turn.underWay) return;
    const timer = setTimeout(() => endTurn(), (turn.flipped ? OPENING : CLOSING).untouchableMs);
    return () => clearTimeout(timer);
  }, [turn]);

  if (turn.underWay) return null;
  return flipped ? 'back' : 'front';
}

function useMeasuredHeight() {
  const [height, setHeight] = useState<number>();
  const onLayout = ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    if (layout.height > 0) setHeight(Math.ceil(layout.height));
  };
  return [height, onLayout] as const;
}

interface HeightOptions {
  startHeight: number;
  flipped: boolean;
  /** A close takes the height along at once. Otherwise the card turns first, and shrinks then. */
  shrinkAtOnce: boolean;
}

/** The card's height, which follows the face that shows. */
export function useCardHeight({ startHeight, flipped, shrinkAtOnce }: HeightOptions) {
  const height = useSharedValue(startHeight);
  const [frontHeight, onFrontLayout] = useMeasuredHeight();
  const [backHeight, onBackLayout] = useMeasuredHeight();
  const target = flipped ? backHeight : frontHeight;
  const wasFlipped = useRef(flipped);

  useEffect(() => {
    const justClosed = wasFlipped.current && !flipped;
    wasFlipped.current = flipped;
    if (target === undefined) return;
    const follow = () => height.set(glide(target, (flipped ? OPENING : CLOSING).heightMs, Easing.ease));
    if (!justClosed || shrinkAtOnce) {
      follow();
      return;
    }
    const timer = setTimeout(follow, HEIGHT_WAIT_MS);
    return () => clearTimeout(timer);
  }, [height, target, flipped, shrinkAtOnce]);

  return { height, onFrontLayout, onBackLayout };
}
