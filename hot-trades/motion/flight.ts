import { clamp01, lerp } from './interpolation';
import { HOT_STACK_LAYER, type StackLayerPose } from './stackLayers';
import {
  HOT_DISMISS_FLY_LIFT_Y_PX,
  HOT_DISMISS_FLY_MIN_ACCEL,
  HOT_DISMISS_FLY_MIN_V0,
  HOT_DISMISS_FLY_MS,
  HOT_MOTION_EXIT_AT,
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
  /** For a flight that returns: the `t` at which the card turns round, and the layer at which it ends. */
  exitAt?: number;
  hidden?: StackLayerPose;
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

export function hotDismissHasExitedStack(translateX: number, dir: number, exitX: number): boolean {
  'worklet';
  return dir > 0 ? translateX <= exitX : translateX >= exitX;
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

function exitOffsetOf({ releaseX, dir, layout }: DismissTransformInput): number {
  'worklet';
  const margin = layout.exitMarginPx ?? HOT_MOTION_EXIT_MARGIN_PX;
  return hotDismissExitTranslateX(releaseX, dir, layout.cardWidth, layout.cardLeft, layout.stackWidth, margin);
}

function exitRotateDegOf({ dir, flyMaxRotateDeg }: DismissTransformInput): number {
  'worklet';
  const maxRotateDeg = flyMaxRotateDeg ?? HOT_MOTION_FLY_MAX_ROTATE_DEG;
  return dir > 0 ? -maxRotateDeg : maxRotateDeg;
}

export function computeFlyOutDismissTransform(input: DismissTransformInput): DismissTransform {
  'worklet';
  const { t, releaseX, releaseRotateDeg } = input;
  return {
    translateX: lerp(releaseX, exitOffsetOf(input), t),
    translateY: lerp(0, -HOT_DISMISS_FLY_LIFT_Y_PX, t),
    scale: lerp(1, FLY_END_SCALE, t),
    opacity: lerp(1, 0, t),
    rotateDeg: lerp(releaseRotateDeg, exitRotateDegOf(input), t),
    zIndex: FLY_Z_INDEX,
  };
}

export const dismissTransformAt = computeFlyOutDismissTransform;

/** A flight that returns: the card leaves the deck in full view, then slips in behind the stack. */
export function computeDismissTransform(input: DismissTransformInput): DismissTransform {
  'worklet';
  const t = clamp01(input.t);
  const exitAt = input.exitAt ?? HOT_MOTION_EXIT_AT;
  const hidden = input.hidden ?? HOT_STACK_LAYER.hidden;
  const exitX = exitOffsetOf(input);
  const exitRotateDeg = exitRotateDegOf(input);

  if (t < exitAt) {
    const out = t / exitAt;
    const translateX = lerp(input.releaseX, exitX, out);
    return {
      translateX,
      translateY: 0,
      scale: 1,
      opacity: 1,
      rotateDeg: lerp(input.releaseRotateDeg, exitRotateDeg, out),
      zIndex: hotDismissHasExitedStack(translateX, input.dir, exitX) ? hidden.zIndex : FLY_Z_INDEX,
    };
  }
  const back = exitAt < 1 ? (t - exitAt) / (1 - exitAt) : 0;
  return {
    translateX: lerp(exitX, 0, back),
    translateY: lerp(0, hidden.translateY, back),
    scale: lerp(1, hidden.scale, back),
    opacity: lerp(1, hidden.opacity, back),
    rotateDeg: lerp(exitRotateDeg, 0, back),
    zIndex: hidden.zIndex,
  };
}
