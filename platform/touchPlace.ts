import type { GestureResponderEvent } from 'react-native';

export interface Place {
  x: number;
  y: number;
}

let place: Place | undefined;

/** Where in the window a finger came down last. */
export const lastTouchPlace = () => place;

/** The root view tells of every touch, also of those in the windows above it. */
export function noteTouch({ nativeEvent: { pageX, pageY } }: GestureResponderEvent) {
  place = { x: pageX, y: pageY };
}
