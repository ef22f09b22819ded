// While the finger travels, the two cards that the swipe would bring forward already move up one layer.

import { circularOffset } from './circle';
import { lerp } from './interpolation';
import { HOT_STACK_LAYER, type StackLayerPose } from './stackLayers';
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
/**
 * The roles are plain numbers, which can be compared directly inside worklets.
 */
export type PreviewRole =
  typeof HOT_PREVIEW_ROLE_NONE | typeof HOT_PREVIEW_ROLE_INCOMING | typeof HOT_PREVIEW_ROLE_BEHIND;

type PreviewRoleName = 'incoming' | 'behind';

/**
 * Computed once at load and shared by all callers, so the endpoints must not be changed. The card
 * behind ends at the value from which the incoming one starts.
 */
const INCOMING_VISUAL_T = { from: stackVisualTForOffset(1), to: stackVisualTForOffset(0) } as const;
const BEHIND_VISUAL_T = { from: stackVisualTForOffset(2), to: stackVisualTForOffset(1) } as const;

/**
 * Full progress comes at the end of the range and further travel adds nothing. A tiny travel
 * counts as 0, so that a trembling finger does not move the stack; past that minimum the value
 * starts at the true share, not at 0.
 */
export function dragPreviewProgress(absDx: number): number {
  const progress = Math.min(1, Math.abs(absDx) / HOT_DRAG_PREVIEW_RANGE_PX);
  return progress <= HOT_DRAG_PREVIEW_MIN_PROGRESS ? 0 : progress;
}

/**
 * The sign is turned round, as a finger moving left (negative) goes forward. Unlike
 * `swipeDirection`, it has a 0 for no travel.
 */
export function previewSwipeDir(dx: number): PreviewDirection {
  if (dx > 0) return -1;
  return dx < 0 ? 1 : 0;
}

export function isStackDragPreviewActive(dir: number): boolean {
  'worklet';
  return dir !== 0;
}

/**
 * Drops the progress when there is no direction, and negative values too. It sets no upper limit;
 * `lerp` does that later.
 */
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
  // The check for a negative index keeps a card of -1 from matching the -1 targets of an empty
  // deck.
  if (dir === 0 || cardIndex < 0) return HOT_PREVIEW_ROLE_NONE;
  // Incoming is tested first and wins when both targets are the same card, as in a deck of one.
  if (cardIndex === (dir > 0 ? forwardIncoming : backIncoming)) return HOT_PREVIEW_ROLE_INCOMING;
  return cardIndex === (dir > 0 ? forwardBehind : backBehind) ? HOT_PREVIEW_ROLE_BEHIND : HOT_PREVIEW_ROLE_NONE;
}

/**
 * A negative `dir` counts backwards: from card 0, two steps back in a deck of five give 3.
 */
export function previewCardIndex(activeIdx: number, dir: number, steps: number, total: number): number {
  'worklet';
  return circularOffset(activeIdx, dir * steps, total);
}

/** The role by plain neighbours in the circle, without a look at the cards that have flown. */
export function previewRoleForCard(cardIndex: number, activeIdx: number, dir: number, total: number): PreviewRole {
  'worklet';
  const incoming = previewCardIndex(activeIdx, dir, 1, total);
  const behind = previewCardIndex(activeIdx, dir, 2, total);
  // The same pair serves as forward and back targets, since `dir` is already in the indices.
  return previewRoleForTargets(cardIndex, dir, incoming, behind, incoming, behind);
}

export function isPreviewIncoming(cardIndex: number, activeIdx: number, dir: number, total: number): boolean {
  'worklet';
  return previewRoleForCard(cardIndex, activeIdx, dir, total) === HOT_PREVIEW_ROLE_INCOMING;
}

export function isPreviewBehind(cardIndex: number, activeIdx: number, dir: number, total: number): boolean {
  'worklet';
  return previewRoleForCard(cardIndex, activeIdx, dir, total) === HOT_PREVIEW_ROLE_BEHIND;
}

/**
 * Everything but incoming becomes 'behind', even the role for none, so callers must deal with that
 * one first.
 */
function nameOfRole(role: number): PreviewRoleName {
  'worklet';
  return role === HOT_PREVIEW_ROLE_INCOMING ? 'incoming' : 'behind';
}

/**
 * The pose slides evenly, but the z-index changes in one step at the end. Until then the card
 * keeps its place in the old order; progress above 1 stops at the target.
 */
function layerBetween(from: StackLayerPose, to: StackLayerPose, progress: number): StackLayerPose {
  'worklet';
  return {
    translateY: lerp(from.translateY, to.translateY, progress),
    scale: lerp(from.scale, to.scale, progress),
    opacity: lerp(from.opacity, to.opacity, progress),
    zIndex: progress < 1 ? from.zIndex : to.zIndex,
  };
}

/** The pose of a card on its way from the second layer to the front. */
export function computePromoteLayer(t: number): StackLayerPose {
  'worklet';
  return layerBetween(HOT_STACK_LAYER.next, HOT_STACK_LAYER.active, t);
}

export const promoteLayerAt = computePromoteLayer;

export function previewLayerForRoleNamed(name: PreviewRoleName, progress: number): StackLayerPose {
  'worklet';
  if (name === 'incoming') return computePromoteLayer(progress);
  return layerBetween(HOT_STACK_LAYER.next2, HOT_STACK_LAYER.next, progress);
}

/**
 * A card without a role gets the front pose whatever the progress, as the active card has no role
 * in larger decks.
 */
export function previewLayerForRole(role: number, progress: number): StackLayerPose {
  'worklet';
  if (role === HOT_PREVIEW_ROLE_NONE) return HOT_STACK_LAYER.active;
  return previewLayerForRoleNamed(nameOfRole(role), progress);
}

/**
 * Fixed for the whole drag, unlike the z-index in the layer pose, which waits for full progress.
 */
export function previewZIndexForRole(role: number): number {
  'worklet';
  if (role === HOT_PREVIEW_ROLE_INCOMING) return HOT_PREVIEW_INCOMING_Z;
  return role === HOT_PREVIEW_ROLE_BEHIND ? HOT_PREVIEW_BEHIND_Z : HOT_STACK_LAYER.active.zIndex;
}

export function previewVisualTEndpoints(name: PreviewRoleName) {
  'worklet';
  return name === 'incoming' ? INCOMING_VISUAL_T : BEHIND_VISUAL_T;
}

/**
 * 1 is full brightness, the value of the front card. Half way, the incoming card has 0.86, between
 * 0.72 and 1, and the one behind 0.65, between 0.58 and 0.72.
 */
export function previewVisualTForRole(role: number, progress: number): number {
  'worklet';
  if (role === HOT_PREVIEW_ROLE_NONE) return 1;
  const { from, to } = previewVisualTEndpoints(nameOfRole(role));
  return lerp(from, to, progress);
}
