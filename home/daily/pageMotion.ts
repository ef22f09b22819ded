import type { ViewStyle } from 'react-native';
import { Easing } from 'react-native-reanimated';

export const DAILY_PAGE_IN_CONFIG = { duration: 220, easing: Easing.out(Easing.cubic) };
/** At the first and the last page, the card gives way a little and comes back. */
export const DAILY_EDGE_NUDGE_PX = 8;
export const DAILY_EDGE_MID_CONFIG = { duration: 96, easing: Easing.out(Easing.ease) };
export const DAILY_EDGE_REST_CONFIG = { duration: 144, easing: Easing.out(Easing.ease) };

/** Shift and turn of a page that has left, and of one that is to come. */
export const OUT_TX = -22;
export const IN_TX = 24;
export const OUT_RY = -12;
export const IN_RY = 12;
export const TURN_SCALE = 0.985;
export const PERSPECTIVE = 680;

/** The pages lie on each other and turn in place. The position is 0 on show, -1 gone, 1 still to come. */
export function dailyCarouselCustomAnimation(position: number): ViewStyle {
  'worklet';
  const away = Math.min(1, Math.abs(position));
  const leaving = position < 0;
  const turn = [
    { translateX: away * (leaving ? OUT_TX : IN_TX) },
    { rotateY: `${away * (leaving ? OUT_RY : IN_RY)}deg` },
    { scale: 1 + away * (TURN_SCALE - 1) },
  ];
  return {
    opacity: 1 - away,
    // At rest a perspective would only blur the text.
    transform: away > 0.01 ? [{ perspective: PERSPECTIVE }, ...turn] : turn,
    zIndex: Math.round(2 - 2 * away),
  };
}

/** The height between two pages; 0 on a page, beyond the ends, and while one of the two is not measured. */
export function heightBetweenPages(heights: readonly number[], position: number): number {
  'worklet';
  const from = Math.floor(position);
  const first = heights[from];
  const second = heights[from + 1];
  return position !== from && first && second ? first + (second - first) * (position - from) : 0;
}
