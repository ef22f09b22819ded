import { useCallback, useEffect, useMemo } from 'react';
import { Gesture } from 'react-native-gesture-handler';
import { type FrameInfo, useAnimatedStyle, useFrameCallback, useSharedValue } from 'react-native-reanimated';
import { scheduleOnUI } from 'react-native-worklets';

import {
  clampInertiaVelocity,
  coastingVelocity,
  coastStep,
  normalizeTrackTx,
  startTrackAuto,
  stopTrackAuto,
} from './marqueeMotion';

const DRAG_STARTS_AFTER = 6;
const FEED_SCROLLS_AFTER = 18;

/** The motion of the endless band, all on the render loop. What it scrolls by itself and what a finger adds, add up. */
export function useMarqueeTrack(singleSetW: number, paused: boolean) {
  const autoTx = useSharedValue(0);
  const rawOffset = useSharedValue(0);
  const dragStart = useSharedValue(0);
  const inertiaVelocity = useSharedValue(0);
  const isDragging = useSharedValue(false);
  const autoPaused = useSharedValue(paused);
  const trackWidth = useSharedValue(singleSetW);

  const controls = useMemo(() => {
    function halt() {
      inertiaVelocity.set(0);
      scheduleOnUI(stopTrackAuto, autoTx);
    }
    return {
      halt,
      /** A drag takes the touch away from its card, and resumes by itself when it ends. */
      resume() {
        if (!autoPaused.get() && !isDragging.get()) scheduleOnUI(startTrackAuto, autoTx, singleSetW);
      },
      /** Stands still until `paused` or the list changes. */
      hold() {
        autoPaused.set(true);
        halt();
      },
      /** Shows the first copy of the list from this place on, and rests there. */
      restAt(x: number) {
        halt();
        autoTx.set(0);
        rawOffset.set(-x);
      },
      offset: () => normalizeTrackTx(autoTx.get() + rawOffset.get(), singleSetW),
    };
  }, [autoPaused, autoTx, inertiaVelocity, isDragging, rawOffset, singleSetW]);

  useEffect(() => {
    trackWidth.set(singleSetW);
    rawOffset.set(0);
  }, [rawOffset, singleSetW, trackWidth]);

  useEffect(() => {
    autoPaused.set(paused);
    if (paused) return;
    isDragging.set(false);
    scheduleOnUI(startTrackAuto, autoTx, singleSetW);
    return controls.halt;
  }, [autoPaused, autoTx, controls, isDragging, paused, singleSetW]);

  const coast = useCallback(
    ({ timeSincePreviousFrame }: FrameInfo) => {
      'worklet';
      if (autoPaused.get() || isDragging.get() || inertiaVelocity.get() === 0) return;
      const step = coastStep(inertiaVelocity.get(), timeSincePreviousFrame);
      rawOffset.set(rawOffset.get() + step.distance);
      inertiaVelocity.set(step.velocity);
    },
    [autoPaused, inertiaVelocity, isDragging, rawOffset],
  );
  const coasting = useFrameCallback(coast, false);
  useEffect(() => {
    coasting.setActive(!paused);
    return () => coasting.setActive(false);
  }, [coasting, paused]);

  const pan = useMemo(
    () =>
      Gesture.Pan()
        .activeOffsetX([-DRAG_STARTS_AFTER, DRAG_STARTS_AFTER])
        .failOffsetY([-FEED_SCROLLS_AFTER, FEED_SCROLLS_AFTER])
        .onStart(() => {
          'worklet';
          // The whole offset goes over to the finger; the picture does not move.
          const shown = normalizeTrackTx(autoTx.get() + rawOffset.get(), trackWidth.get());
          isDragging.set(true);
          inertiaVelocity.set(0);
          stopTrackAuto(autoTx);
          autoTx.set(0);
          rawOffset.set(shown);
          dragStart.set(shown);
        })
        .onUpdate(({ translationX }) => {
          'worklet';
          rawOffset.set(dragStart.get() + translationX);
        })
        .onEnd(({ velocityX }) => {
          'worklet';
          inertiaVelocity.set(coastingVelocity(clampInertiaVelocity(velocityX / 1000)));
        })
        .onFinalize(() => {
          'worklet';
          isDragging.set(false);
          rawOffset.set(normalizeTrackTx(rawOffset.get(), trackWidth.get()));
          if (!autoPaused.get()) startTrackAuto(autoTx, trackWidth.get());
        }),
    [autoPaused, autoTx, dragStart, inertiaVelocity, isDragging, rawOffset, trackWidth],
  );

  const trackStyle = useAnimatedStyle(() => ({
    transform: [{ translateX: normalizeTrackTx(autoTx.get() + rawOffset.get(), trackWidth.get()) }],
  }));

  return { pan, trackStyle, controls };
}
