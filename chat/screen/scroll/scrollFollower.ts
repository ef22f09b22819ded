import {
  FOLLOW_LAG_INTERVALS,
  FOLLOW_LAG_MIN_S,
  FOLLOW_MAX_LAG_PX,
  FOLLOW_MAX_SPEED,
  FOLLOW_MIN_SPEED,
  FOLLOW_RATE_IDLE_MS,
  FOLLOW_RATE_SMOOTHING,
  FOLLOW_SETTLE_TAU_S,
  FOLLOW_TAU_S,
} from './scrollRules';

// Distances are in points, times in milliseconds, speeds in points a second.

export interface ScrollFollowerState {
  /** Exact; what is shown lies on the device's pixels. */
  y: number;
  /** How fast the target grows; 0 while it stands. */
  rate: number;
  /** Usual time between two growths. */
  interval: number;
  lastTarget: number;
  /** Below 0 until a target has been seen. */
  lastTargetAt: number;
}

const GROWTH_TOLERANCE = 0.01;
const LEAST_GROWTH_GAP_MS = 16;
const RATE_HALF_LIFE_MS = 120;
const LEAST_RATE = 1;
const SNAP_DISTANCE = 0.5;
const LEAST_LAG = 0.5;

export function createScrollFollowerState(y: number, target: number, now: number): ScrollFollowerState {
  'worklet';
  return { y, rate: 0, interval: 0, lastTarget: target, lastTargetAt: now };
}

function smooth(previous: number, measured: number) {
  'worklet';
  return previous <= 0 ? measured : previous + (measured - previous) * FOLLOW_RATE_SMOOTHING;
}

function measureGrowth(state: ScrollFollowerState, target: number, now: number, dtMs: number): ScrollFollowerState {
  'worklet';
  const { rate, interval, lastTarget, lastTargetAt } = state;
  const seen = { ...state, lastTarget: target, lastTargetAt: now };
  if (lastTargetAt < 0) return seen;
  if (target > lastTarget + GROWTH_TOLERANCE) {
    const gap = Math.max(LEAST_GROWTH_GAP_MS, now - lastTargetAt);
    const speed = ((target - lastTarget) / gap) * 1000;
    return { ...seen, rate: smooth(rate, speed), interval: smooth(interval, gap) };
  }
  if (target < lastTarget - GROWTH_TOLERANCE) return seen;
  if (now - lastTargetAt <= Math.max(FOLLOW_RATE_IDLE_MS, 2 * interval)) return state;
  const decayed = rate * Math.pow(0.5, Math.max(0, dtMs) / RATE_HALF_LIFE_MS);
  return { ...state, rate: decayed < LEAST_RATE ? 0 : decayed };
}

/** One frame on the way to the end of a growing answer. It never passes the target. */
export function stepScrollFollower(
  state: ScrollFollowerState,
  target: number,
  now: number,
  dtMs: number,
): ScrollFollowerState {
  'worklet';
  const next = measureGrowth(state, target, now, dtMs);
  const { rate, interval } = next;
  const distance = target - state.y;
  // Also a target that has moved back: what no longer exists cannot be shown.
  if (distance <= SNAP_DISTANCE) return { ...next, y: target };

  const lagSeconds = Math.max(FOLLOW_LAG_MIN_S, (FOLLOW_LAG_INTERVALS * interval) / 1000);
  const lag = Math.min(FOLLOW_MAX_LAG_PX, rate * lagSeconds);
  const isSettling = lag < LEAST_LAG;
  const wanted = rate + (distance - lag) / (isSettling ? FOLLOW_SETTLE_TAU_S : FOLLOW_TAU_S);
  const speed = Math.min(Math.max(wanted, isSettling ? FOLLOW_MIN_SPEED : 0), FOLLOW_MAX_SPEED);
  return { ...next, y: state.y + Math.min(distance, (speed * Math.max(0, dtMs)) / 1000) };
}
