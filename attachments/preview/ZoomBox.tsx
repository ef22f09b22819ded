/*
 * Lets a picture be pinched, panned and closed by touch. The gestures run as worklets that write
 * zoom, offsets and pull, and one animated style reads these shared values, so a finger's movement
 * needs no React state. The offsets change while the zoom is above 1, the pull while it is 1.
 * Limits and the closing decision come from zoomRules, and onClose is scheduled back to the React
 * Native runtime.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import type { ImageSize } from '../remoteImage';
import { isClosingSwipe, limitOffset, limitZoom, offsetAroundFocus } from './zoomRules';

const TAP_DISTANCE = 10;

interface ZoomBoxProps {
  box: ImageSize;
  /** Gestures count in all of it, also beside the box. */
  area: ImageSize;
  maxZoom: number;
  /** Until then touches pass through. */
  enabled: boolean;
  /** A tap, or a swipe downwards. */
  onClose: () => void;
  children: ReactNode;
}

/** Pinch and pan change shared values only, so nothing is drawn again while a finger moves. */
export function ZoomBox({ box, area, maxZoom, enabled, onClose, children }: ZoomBoxProps) {
  const zoom = useSharedValue(1);
  const x = useSharedValue(0);
  const y = useSharedValue(0);
  /** How far the unzoomed picture has been pulled down. */
  const pull = useSharedValue(0);

  // Reads the zoom for its limits, so a pinch must store the new zoom before calling this.
  const moveTo = (newX: number, newY: number) => {
    'worklet';
    x.set(limitOffset(newX, box.width * zoom.get(), area.width));
    y.set(limitOffset(newY, box.height * zoom.get(), area.height));
  };

  const pinch = Gesture.Pinch().onChange(({ scaleChange, focalX, focalY }) => {
    'worklet';
    // At zoom 2 with a limit of 2.5, a scaleChange of 1.5 gives 2.5 and a growth of 1.25. Growth
    // taken from the limited zoom keeps the picture from sliding at the limit.
    const newZoom = limitZoom(zoom.get() * scaleChange, maxZoom);
    const growth = newZoom / zoom.get();
    zoom.set(newZoom);
    pull.set(0);
    moveTo(
      offsetAroundFocus(x.get(), focalX - area.width / 2, growth),
      offsetAroundFocus(y.get(), focalY - area.height / 2, growth),
    );
  });

  const pan = Gesture.Pan()
    .averageTouches(true)
    .onChange(({ changeX, changeY, numberOfPointers }) => {
      'worklet';
      if (zoom.get() > 1) moveTo(x.get() + changeX, y.get() + changeY);
      else if (numberOfPointers === 1) pull.set(Math.max(0, pull.get() + changeY));
    })
    .onEnd(({ velocityY }, hasEnded) => {
      'worklet';
      // A pinch clears the pull, so a fast pan over a zoomed picture has distance 0 and does not
      // close it.
      if (hasEnded && isClosingSwipe(pull.get(), velocityY)) scheduleOnRN(onClose);
      else pull.set(withTiming(0));
    });

  const tap = Gesture.Tap()
    .maxDistance(TAP_DISTANCE)
    .onStart(() => {
      'worklet';
      scheduleOnRN(onClose);
    });

  // Moving stands before scaling, so the offsets stay in screen points at any zoom.
  const moved = useAnimatedStyle(() => ({
    transform: [{ translateX: x.get() }, { translateY: y.get() + pull.get() }, { scale: zoom.get() }],
  }));

  return (
    <GestureDetector gesture={Gesture.Race(Gesture.Simultaneous(pinch, pan), tap)}>
      <View collapsable={false} style={[StyleSheet.absoluteFill, styles.area, !enabled && styles.untouchable]}>
        <Animated.View style={[box, styles.untouchable, moved]}>{children}</Animated.View>
      </View>
    </GestureDetector>
  );
}

const styles = StyleSheet.create({
  area: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  untouchable: { pointerEvents: 'none' },
});
