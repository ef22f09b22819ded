import {
  cancelAnimation,
  Easing,
  type SharedValue,
  withRepeat,
  withSequence,
  withTiming,
} from 'react-native-reanimated';

/** One copy of the list passes in this time, however long it is. */
export const AUTO_MS = 28_000;
/** Speeds are points per millisecond. */
export const INERTIA_MAX_VELOCITY = 2.4;
export const INERTIA_STOP_VELOCITY = 0.02;
export const INERTIA_DECAY_PER_MS = 0.995;

const USUAL_FRAME_MS = 16.67;
const LONGEST_FRAME_MS = 64;

/** Folds an offset into (-singleSetW, 0], where the track looks the same. */
export function normalizeTrackTx(x: number, singleSetW: number): number {
  'worklet';
  const rest = x % singleSetW;
  // A whole number of periods to the left leaves -0.
  return rest > 0 ? rest - singleSetW : rest || 0;
}

/** Finishes the period that was begun at the usual speed, then goes round for ever. */
export function startTrackAuto(autoTx: SharedValue<number>, singleSetW: number) {
  'worklet';
  if (singleSetW <= 1) return;
  const current = normalizeTrackTx(autoTx.value, singleSetW);
  autoTx.value = current;
  autoTx.value = withSequence(
    withTiming(-singleSetW, { duration: (AUTO_MS * (singleSetW + current)) / singleSetW, easing: Easing.linear }),
    withTiming(0, { duration: 0 }),
    withRepeat(withTiming(-singleSetW, { duration: AUTO_MS, easing: Easing.linear }), -1, false),
  );
}

export function stopTrackAuto(autoTx: SharedValue<number>) {
  'worklet';
  cancelAnimation(autoTx);
}

export function clampInertiaVelocity(velocity: number): number {
  'worklet';
  return Math.max(-INERTIA_MAX_VELOCITY, Math.min(INERTIA_MAX_VELOCITY, velocity));
}

/** A speed that nobody would see counts as none. */
export function coastingVelocity(velocity: number): number {
  'worklet';
  return Math.abs(velocity) > INERTIA_STOP_VELOCITY ? velocity : 0;
}

/** One frame of coasting. A late frame does not make the track jump. */
export function coastStep(velocity: number, frameMs: number | null) {
  'worklet';
  const elapsed = Math.min(frameMs ?? USUAL_FRAME_MS, LONGEST_FRAME_MS);
  return { distance: velocity * elapsed, velocity: coastingVelocity(velocity * INERTIA_DECAY_PER_MS ** elapsed) };
}
