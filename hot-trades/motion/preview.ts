// While the finger travels, the two cards that the swipe would bring forward already move up one layer.

import { lerp } from './interpolation';
import { HOT_STACK_LAYER, stackLayerAtOffset, type StackLayerPose } from './stackLayers';
import {
  HOT_DRAG_PREVIEW_MIN_PROGRESS,
  HOT_DRAG_PREVIEW_RANGE_PX,
  HOT_PREVIEW_BEHIND_Z,
  HOT_PREVIEW_INCOMING_Z,
  HOT_PREVIEW_ROLE_BEHIND,
  HOT_PREVIEW_ROLE_INCOMING,
  HOT_PREVIEW_ROLE_NONE,
} from './swipeConstants';
import { stackVisualTForOffset } from './visualT';

/** 1 forward, -1 back, 0 no preview. */
export type PreviewDirection = 1 | 0 | -1;
export type PreviewRole =
  typeof HOT_PREVIEW_ROLE_NONE | typeof HOT_PREVIEW_ROLE_INCOMING | typeof HOT_PREVIEW_ROLE_BEHIND;

export function dragPreviewProgress(absDx: number): number {
  const progress = Math.min(1, Math.abs(absDx) / HOT_DRAG_PREVIEW_RANGE_PX);
  return progress <= HOT_DRAG_PREVIEW_MIN_PROGRESS ? 0 : progress;
}

export function previewSwipeDir(dx: number): PreviewDirection {
  if (dx > 0) return -1;
  return dx < 0 ? 1 : 0;
}

export function isStackDragPreviewActive(dir: number): boolean {
  'worklet';
  return dir !== 0;
}

export function stackDragPreviewProgress(progress: number, dir: number): number {
  'worklet';
  return dir !== 0 && progress > 0 ? progress : 0;
}

/** A target of -1 names no card. */
export function previewRoleForTargets(
  cardIndex: number,
  dir: number,
  forwardIncoming: number,
  forwardBehind: number,
  backIncoming: number,
  backBehind: number,
): PreviewRole {
  'worklet';
  if (dir === 0 || cardIndex < 0) return HOT_PREVIEW_ROLE_NONE;
  if (cardIndex === (dir > 0 ? forwardIncoming : backIncoming)) return HOT_PREVIEW_ROLE_INCOMING;
  return cardIndex === (dir > 0 ? forwardBehind : backBehind) ? HOT_PREVIEW_ROLE_BEHIND : HOT_PREVIEW_ROLE_NONE;
}

/** The stack offset from which a card with a role rises. */
function startOffsetOf(role: number): number {
  'worklet';
  return role === HOT_PREVIEW_ROLE_INCOMING ? 1 : 2;
}

export function previewLayerForRole(role: number, progress: number): StackLayerPose {
  'worklet';
  if (role === HOT_PREVIEW_ROLE_NONE) return HOT_STACK_LAYER.active;
  const from = stackLayerAtOffset(startOffsetOf(role));
  const to = stackLayerAtOffset(startOffsetOf(role) - 1);
  return {
    translateY: lerp(from.translateY, to.translateY, progress),
    scale: lerp(from.scale, to.scale, progress),
    opacity: lerp(from.opacity, to.opacity, progress),
    zIndex: progress < 1 ? from.zIndex : to.zIndex,
  };
}

export function previewZIndexForRole(role: number): number {
  'worklet';
  if (role === HOT_PREVIEW_ROLE_INCOMING) return HOT_PREVIEW_INCOMING_Z;
  return role === HOT_PREVIEW_ROLE_BEHIND ? HOT_PREVIEW_BEHIND_Z : HOT_STACK_LAYER.active.zIndex;
}

export function previewVisualTForRole(role: number, progress: number): number {
  'worklet';
  if (role === HOT_PREVIEW_ROLE_NONE) return 1;
  const offset = startOffsetOf(role);
  return lerp(stackVisualTForOffset(offset), stackVisualTForOffset(offset - 1), progress);
}
