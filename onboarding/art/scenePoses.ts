import { interpolate } from 'react-native-reanimated';

/** Only a list moves a vector shape both on the phone and in the browser. */
type Transform = (
  { translateX: number } | { translateY: number } | { scaleX: number } | { scaleY: number } | { rotate: string }
)[];

/** How a part of a scene stands at one moment of its loop, which runs from 0 to 1. */
export interface Pose {
  opacity?: number;
  transform?: Transform;
}

/** Turns or scales about a point of the canvas, not about its corner. */
function about(x: number, y: number, moves: Transform): Transform {
  'worklet';
  return [{ translateX: x }, { translateY: y }, ...moves, { translateX: -x }, { translateY: -y }];
}

const BOOK_SPINE_X = 46;

export function pagePose(at: number): Pose {
  'worklet';
  const scaleX = interpolate(at, [0, 0.12, 0.24, 0.5, 0.78, 1], [1, 1, 0.87, 0, -0.94, -1]);
  return {
    opacity: interpolate(at, [0, 0.12, 0.24, 0.78, 1], [0, 0, 0.95, 0.8, 0]),
    transform: about(BOOK_SPINE_X, 0, [{ scaleX }]),
  };
}

export const CHART_BASE_Y = 58;

export function barPose(at: number, bar: number): Pose {
  'worklet';
  const lag = bar * 0.055;
  const scaleY = interpolate(at, [0, 0.2 + lag, 0.55 + lag, 1], [0.72, 0.72, 1, 0.72]);
  return { transform: about(0, CHART_BASE_Y, [{ scaleY }]) };
}

export function trendPose(at: number) {
  'worklet';
  return {
    strokeDashoffset: interpolate(at, [0, 0.65, 1], [100, 0, 0]),
    opacity: interpolate(at, [0, 0.65, 0.9, 1], [0.5, 1, 1, 0.5]),
  };
}

const CANDLE_PHASES = [
  { stops: [0, 0.5, 1], offsets: [1, -3, 1] },
  { stops: [0, 0.25, 0.75, 1], offsets: [-1, -3, 1, -1] },
  { stops: [0, 0.5, 1], offsets: [-3, 1, -3] },
  { stops: [0, 0.25, 0.75, 1], offsets: [-1, 1, -3, -1] },
];

export function candlePose(at: number, candle: number): Pose {
  'worklet';
  const phase = CANDLE_PHASES[candle];
  return { transform: [{ translateY: phase ? interpolate(at, phase.stops, phase.offsets) : 0 }] };
}

export function scanPose(at: number): Pose {
  'worklet';
  const stops = [0, 0.2, 0.8, 0.95, 1];
  return {
    opacity: interpolate(at, stops, [0, 0.8, 0.8, 0, 0]),
    transform: [{ translateX: interpolate(at, stops, [0, 0, 60, 60, 0]) }],
  };
}

/** From `rest` to `peak` at half time, and back. */
function sway(at: number, rest: number, peak: number) {
  'worklet';
  return interpolate(at, [0, 0.5, 1], [rest, peak, rest]);
}

const STEM = { x: 48, footY: 44, forkY: 27 };

export function plantPose(at: number): Pose {
  'worklet';
  return { transform: about(STEM.x, STEM.footY, [{ scaleX: sway(at, 0.92, 1) }, { scaleY: sway(at, 0.88, 1) }]) };
}

export function leftLeafPose(at: number): Pose {
  'worklet';
  return { transform: about(STEM.x, STEM.forkY, [{ rotate: `${sway(at, -4, 4).toFixed(3)}deg` }]) };
}

export function rightLeafPose(at: number): Pose {
  'worklet';
  return { transform: about(STEM.x, STEM.forkY, [{ rotate: `${sway(at, 2.5, -4).toFixed(3)}deg` }]) };
}

export function calendarPose(at: number): Pose {
  'worklet';
  const stops = [0, 0.76, 0.86, 0.87, 0.97, 1];
  return {
    opacity: interpolate(at, stops, [1, 1, 0, 0, 1, 1]),
    transform: about(46, 14, [
      { translateY: interpolate(at, stops, [0, 0, -5, 4, 0, 0]) },
      { scaleY: interpolate(at, stops, [1, 1, 0.88, 0.96, 1, 1]) },
    ]),
  };
}

export function dayMarkerPose(at: number): Pose {
  'worklet';
  const stops = [0, 0.12, 0.24, 0.36, 0.48, 0.6, 0.72, 0.86, 0.87, 1];
  return { transform: [{ translateX: interpolate(at, stops, [0, 0, 10, 10, 20, 20, 30, 30, 0, 0]) }] };
}

/** The five anchor points of the price line; the second and the fourth are its crests. */
export const SWING_ANCHORS = { x: [10, 28, 46, 64, 82], y: [46, 28, 42, 20, 36] };

export function riderPose(at: number): Pose {
  'worklet';
  const stops = [0, 0.25, 0.5, 0.75, 1];
  return {
    opacity: interpolate(at, [0, 0.08, 0.88, 1], [0, 1, 1, 0]),
    transform: [
      { translateX: interpolate(at, stops, SWING_ANCHORS.x) },
      { translateY: interpolate(at, stops, SWING_ANCHORS.y) },
    ],
  };
}

export function glowPose(at: number): Pose {
  'worklet';
  return { opacity: sway(at, 0.6, 1) };
}
