import { clamp01, lerp } from './interpolation';
import {
  HOT_DISMISS_FLY_LIFT_Y_PX,
  HOT_DISMISS_FLY_MIN_ACCEL,
  HOT_DISMISS_FLY_MIN_V0,
  HOT_DISMISS_FLY_MS,
  HOT_MOTION_EXIT_MARGIN_PX,
  HOT_MOTION_FLY_MAX_ROTATE_DEG,
} from './timing';

export const NO_DISMISSING_INDEX = -1;

const FLY_END_SCALE = 0.96;
/** Above every card of the stack. */
const FLY_Z_INDEX = 10;

/** Points and seconds, negative to the left. */
export interface DismissFlyKinematics {
  distance: number;
  v0: number;
  durationMs: number;
  accel: number;
}

export interface DismissLayout {
  cardWidth: number;
  cardLeft: number;
  stackWidth: number;
  exitMarginPx?: number;
}

export interface DismissTransformInput {
  /** The share of the distance that lies behind the card. */
  t: number;
  /** The card's offset when it was let go. */
  releaseX: number;
  releaseRotateDeg: number;
  dir: number;
  layout: DismissLayout;
  flyMaxRotateDeg?: number;
}

export interface DismissTransform {
  translateX: number;
  translateY: number;
  scale: number;
  opacity: number;
  rotateDeg: number;
  zIndex: number;
}

/** The offset at which a card has left the deck. One that is further out already stays where it is. */
export function hotDismissExitTranslateX(
  startX: number,
  dir: number,
  cardWidth: number,
  cardLeft: number,
  containerWidth: number,
  exitMarginPx: number,
): number {
  'worklet';
  return dir > 0
    ? Math.min(startX, -(cardLeft + cardWidth + exitMarginPx))
    : Math.max(startX, containerWidth - cardLeft + exitMarginPx);
}

/** Reaches the exit just as the time is up. A card never brakes, so a fast one arrives early. */
export function computeDismissFlyKinematics(releaseX: number, exitX: number, v0PxPerSec: number): DismissFlyKinematics {
  const distance = exitX - releaseX;
  const toExit = distance >= 0 ? 1 : -1;
  const seconds = HOT_DISMISS_FLY_MS / 1000;
  const v0 = Math.abs(v0PxPerSec) < HOT_DISMISS_FLY_MIN_V0 ? toExit * HOT_DISMISS_FLY_MIN_V0 : v0PxPerSec;
  const onTime = (2 * (distance - v0 * seconds)) / seconds ** 2;
  const accel = toExit * Math.max(toExit * onTime, HOT_DISMISS_FLY_MIN_ACCEL);
  return { distance, v0, durationMs: HOT_DISMISS_FLY_MS, accel };
}

export function dismissFlyProgressAt(elapsedMs: number, kinematics: DismissFlyKinematics): number {
  'worklet';
  const { distance, v0, durationMs, accel } = kinematics;
  if (distance === 0 || durationMs <= 0 || elapsedMs >= durationMs) return 1;
  if (elapsedMs <= 0) return 0;
  const seconds = elapsedMs / 1000;
  return clamp01((v0 * seconds + 0.5 * accel * seconds * seconds) / distance);
}

export function computeFlyOutDismissTransform(input: DismissTransformInput): DismissTransform {
  'worklet';
  const { t, releaseX, releaseRotateDeg, dir, layout } = input;
  const margin = layout.exitMarginPx ?? HOT_MOTION_EXIT_MARGIN_PX;
  const maxRotateDeg = input.flyMaxRotateDeg ?? HOT_MOTION_FLY_MAX_ROTATE_DEG;
  const exitX = hotDismissExitTranslateX(releaseX, dir, layout.cardWidth, layout.cardLeft, layout.stackWidth, margin);
  return {
    translateX: lerp(releaseX, exitX, t),
    translateY: lerp(0, -HOT_DISMISS_FLY_LIFT_Y_PX, t),
    scale: lerp(1, FLY_END_SCALE, t),
    opacity: lerp(1, 0, t),
    rotateDeg: lerp(releaseRotateDeg, dir > 0 ? -maxRotateDeg : maxRotateDeg, t),
    zIndex: FLY_Z_INDEX,
  };
}

export const dismissTransformAt = computeFlyOutDismissTransform;
