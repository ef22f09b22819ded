import { useEffect, useState } from 'react';
import { PixelRatio, type ScrollView } from 'react-native';
import {
  type FrameCallback,
  type FrameInfo,
  scrollTo,
  type SharedValue,
  useAnimatedRef,
  useFrameCallback,
  useSharedValue,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { createScrollFollowerState, type ScrollFollowerState, stepScrollFollower } from './scrollFollower';
import { IDLE_FRAMES_BEFORE_STOP } from './scrollRules';

export const PIXEL_RATIO = PixelRatio.get();

const USUAL_FRAME_MS = 16.67;
const LONGEST_FRAME_MS = 64;
const SHORTEST_FRAME_MS = 1;
const REACHED_PX = 0.5;

/** What the scroll controller sees of a follower. */
export interface ScrollFollower {
  /** Moves the target; `y` is the present offset. */
  follow: (target: number, y: number) => void;
  stop: () => void;
  /** Whether the scroll position is the follower's. */
  isEngaged: () => boolean;
}

/** Read and written by the frame loop too, which runs on the thread that draws. */
interface SharedFollowerValues {
  target: SharedValue<number>;
  engaged: SharedValue<boolean>;
  state: SharedValue<ScrollFollowerState>;
  idleFrames: SharedValue<number>;
}

function createFollower({ target, engaged, state, idleFrames }: SharedFollowerValues) {
  let loop: Pick<FrameCallback, 'setActive'> | undefined;
  let isFollowing = false;
  let wantedTarget = 0;

  function stop() {
    if (!isFollowing) return;
    isFollowing = false;
    engaged.set(false);
    loop?.setActive(false);
  }

  return {
    setLoop: (next: typeof loop) => void (loop = next),
    follow: (next: number, y: number) => {
      wantedTarget = next;
      target.set(next);
      idleFrames.set(0);
      if (!isFollowing) {
        isFollowing = true;
        state.set(createScrollFollowerState(y, y, -1));
        loop?.setActive(true);
      }
      // The loop may have come to rest by itself; it then goes on with the state that it has.
      engaged.set(true);
    },
    stop,
    isEngaged: () => isFollowing,
    /** The loop has come to rest at this target. A newer one keeps it in force. */
    onIdle: (reachedTarget: number) => {
      if (reachedTarget === wantedTarget) stop();
    },
  };
}

function toDevicePixels(position: number) {
  'worklet';
  return Math.round(position * PIXEL_RATIO) / PIXEL_RATIO;
}

/** Moves a scroll view towards the end of a growing answer, frame by frame. */
export function useStreamScrollFollower() {
  const animatedRef = useAnimatedRef<ScrollView>();
  const target = useSharedValue(0);
  const engaged = useSharedValue(false);
  const state = useSharedValue(createScrollFollowerState(0, 0, 0));
  const idleFrames = useSharedValue(0);
  const [follower] = useState(() => createFollower({ target, engaged, state, idleFrames }));
  const { follow, stop, isEngaged, onIdle, setLoop } = follower;

  const loop = useFrameCallback(({ timestamp, timeSincePreviousFrame }: FrameInfo) => {
    'worklet';
    const elapsed = Math.min(timeSincePreviousFrame ?? USUAL_FRAME_MS, LONGEST_FRAME_MS);
    if (!engaged.get() || elapsed < SHORTEST_FRAME_MS) return;
    const before = state.get();
    const next = stepScrollFollower(before, target.get(), timestamp, elapsed);
    const shown = toDevicePixels(next.y);
    if (shown !== toDevicePixels(before.y)) scrollTo(animatedRef, 0, shown, false);
    state.set(next);

    const isIdle = next.rate === 0 && Math.abs(target.get() - next.y) < REACHED_PX;
    const frames = isIdle ? idleFrames.get() + 1 : 0;
    idleFrames.set(frames);
    if (frames <= IDLE_FRAMES_BEFORE_STOP) return;
    engaged.set(false);
    scheduleOnRN(onIdle, target.get());
  }, false);

  useEffect(() => {
    setLoop(loop);
    return () => loop.setActive(false);
  }, [loop, setLoop]);

  return { animatedRef, follow, stop, isEngaged };
}
