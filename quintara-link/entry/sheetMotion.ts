import { Animated, Easing, PanResponder, type PanResponderGestureState } from 'react-native';

import { HAS_NATIVE_DRIVER } from '@/platform/nativeDriver';

/** The same for every sheet. A taller one has its last strip in sight only at the fast end of a move. */
const TRAVEL = 600;
const MASK_GONE_AT = 400;

const startsDrag = ({ dx, dy }: Pick<PanResponderGestureState, 'dx' | 'dy'>) => dy > 4 && dy > Math.abs(dx);

/** The speed counts in points per millisecond. */
const dragCloses = ({ dy, vy }: Pick<PanResponderGestureState, 'dy' | 'vy'>) => dy > 80 || vy > 0.8;

const glide = (value: Animated.Value, toValue: number, duration: number, easing: (time: number) => number) =>
  Animated.timing(value, { toValue, duration, easing, useNativeDriver: HAS_NATIVE_DRIVER });

/** The moves of one sheet. They change animated numbers only, so nothing is drawn again while it moves. */
export function createSheetMotion(onDraggedAway: () => void) {
  const fade = new Animated.Value(0);
  const slide = new Animated.Value(1);
  const drag = new Animated.Value(0);

  const springBack = (spring?: { bounciness: number }) =>
    Animated.spring(drag, { toValue: 0, ...spring, useNativeDriver: HAS_NATIVE_DRIVER }).start();

  const { panHandlers } = PanResponder.create({
    onMoveShouldSetPanResponder: (_event, gesture) => startsDrag(gesture),
    onPanResponderMove: (_event, { dy }) => drag.setValue(Math.max(0, dy)),
    onPanResponderRelease: (_event, gesture) => {
      if (!dragCloses(gesture)) return springBack({ bounciness: 4 });
      glide(drag, TRAVEL, 200, Easing.out(Easing.quad)).start(({ finished }) => finished && onDraggedAway());
    },
    onPanResponderTerminate: () => springBack(),
  });

  return {
    panHandlers,
    offset: Animated.add(Animated.multiply(slide, TRAVEL), drag),
    maskOpacity: Animated.multiply(
      fade,
      drag.interpolate({ inputRange: [0, MASK_GONE_AT], outputRange: [1, 0], extrapolate: 'clamp' }),
    ),
    open() {
      drag.setValue(0);
      Animated.parallel([
        glide(fade, 1, 280, Easing.out(Easing.quad)),
        glide(slide, 0, 360, Easing.bezier(0.22, 1, 0.36, 1)),
      ]).start();
    },
    /** An opening that interrupts the move drops `onGone`. */
    close(onGone: () => void) {
      Animated.parallel([
        glide(fade, 0, 220, Easing.in(Easing.quad)),
        glide(slide, 1, 260, Easing.in(Easing.quad)),
      ]).start(({ finished }) => finished && onGone());
    },
  };
}
