import { circularOffset } from './circle';
import { dragPreviewProgress, type PreviewDirection, previewSwipeDir } from './preview';
import {
  HOT_SWIPE_COMMIT_DISTANCE_PX,
  HOT_SWIPE_COMMIT_VELOCITY_MIN_DISTANCE_PX,
  HOT_SWIPE_COMMIT_VELOCITY_PX_PER_SEC,
  HOT_SWIPE_MAX_ROTATE_DEG,
  HOT_SWIPE_MAX_ROTATE_DEG_PAST_COMMIT,
  HOT_SWIPE_PAST_COMMIT_ROTATE_FACTOR,
  HOT_SWIPE_PAST_COMMIT_TRANSLATE_FACTOR,
  HOT_SWIPE_ROTATE_FACTOR,
  HOT_SWIPE_RUBBER_FREE_FACTOR,
  HOT_SWIPE_RUBBER_FREE_PX,
  HOT_SWIPE_RUBBER_OVER_FACTOR,
} from './swipeConstants';

/** 1 is forward: the finger moves left and the next card comes. -1 is back. */
export type SwipeDirection = 1 | -1;

export interface PanDragSample {
  /** The travel of the finger, negative to the left. */
  translationX: number;
  /** The offset of the card under it. */
  dragX: number;
  previewDir: PreviewDirection;
  previewProgress: number;
}

export function rubberBandDrag(distance: number): number {
  const over = Math.abs(distance) - HOT_SWIPE_RUBBER_FREE_PX;
  if (over <= 0) return distance * HOT_SWIPE_RUBBER_FREE_FACTOR;
  const free = HOT_SWIPE_RUBBER_FREE_PX * HOT_SWIPE_RUBBER_FREE_FACTOR;
  return Math.sign(distance) * (free + over * HOT_SWIPE_RUBBER_OVER_FACTOR);
}

/** The card lags behind the finger up to the commit distance; past it, it catches up and runs ahead. */
export function hotDragTranslateX(distance: number): number {
  const past = Math.abs(distance) - HOT_SWIPE_COMMIT_DISTANCE_PX;
  if (past <= 0) return rubberBandDrag(distance);
  const knee = rubberBandDrag(HOT_SWIPE_COMMIT_DISTANCE_PX);
  return Math.sign(distance) * (knee + past * HOT_SWIPE_PAST_COMMIT_TRANSLATE_FACTOR);
}

export function hotDragTranslateXDerivative(translationX: number): number {
  const travel = Math.abs(translationX);
  if (travel > HOT_SWIPE_COMMIT_DISTANCE_PX) return HOT_SWIPE_PAST_COMMIT_TRANSLATE_FACTOR;
  return travel <= HOT_SWIPE_RUBBER_FREE_PX ? HOT_SWIPE_RUBBER_FREE_FACTOR : HOT_SWIPE_RUBBER_OVER_FACTOR;
}

/** The speed of the card, from that of the finger. */
export const hotDragReleaseVelocityX = (translationX: number, velocityX: number) =>
  hotDragTranslateXDerivative(translationX) * velocityX;

/** The tilt for an offset of the card, not for a travel of the finger. */
export function hotDragRotateDeg(distance: number): number {
  'worklet';
  const offset = Math.abs(distance);
  const past = offset - HOT_SWIPE_COMMIT_DISTANCE_PX;
  if (past <= 0) return Math.sign(distance) * Math.min(HOT_SWIPE_MAX_ROTATE_DEG, offset * HOT_SWIPE_ROTATE_FACTOR);
  const tilt = HOT_SWIPE_COMMIT_DISTANCE_PX * HOT_SWIPE_ROTATE_FACTOR + past * HOT_SWIPE_PAST_COMMIT_ROTATE_FACTOR;
  return Math.sign(distance) * Math.min(HOT_SWIPE_MAX_ROTATE_DEG_PAST_COMMIT, tilt);
}

export function shouldCommitSwipe(translationX: number, velocityX: number): boolean {
  const travel = Math.abs(translationX);
  const isFlick = Math.abs(velocityX) > HOT_SWIPE_COMMIT_VELOCITY_PX_PER_SEC;
  return travel > HOT_SWIPE_COMMIT_DISTANCE_PX || (isFlick && travel > HOT_SWIPE_COMMIT_VELOCITY_MIN_DISTANCE_PX);
}

/** The travel alone decides, even where the finger was moving the other way. */
export const swipeDirection = (translationX: number): SwipeDirection => (translationX < 0 ? 1 : -1);

/** The neighbour in a direction, whatever way the deck has come. */
export const nextActiveIndex = (outgoing: number, dir: number, total: number) => circularOffset(outgoing, dir, total);

export const computePanDragSample = (translationX: number): PanDragSample => ({
  translationX,
  dragX: hotDragTranslateX(translationX),
  previewDir: previewSwipeDir(translationX),
  previewProgress: dragPreviewProgress(Math.abs(translationX)),
});
