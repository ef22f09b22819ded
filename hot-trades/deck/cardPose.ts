/*
 * Decides what a card does at one frame and how its values should reach that state. selectCardPose
 * reads the deck's shared values and tries flight, then drag preview, then the plain stack.
 * layerChange and visualTChange compare the result with the pose before it and answer whether to
 * jump, animate or leave alone. Nothing here writes a value, so the functions can run in a
 * reaction, in a style or in a test.
 */
import { dismissFlyProgressAt } from '../motion/flight';
import {
  isStackDragPreviewActive,
  type PreviewRole,
  previewRoleForTargets,
  previewVisualTForRole,
  stackDragPreviewProgress,
} from '../motion/preview';
import { circularStackOffset, stackCardLayerPose, type StackLayerPose } from '../motion/stackLayers';
import { HOT_PREVIEW_ROLE_NONE } from '../motion/swipeConstants';
import { stackVisualTForDismissLayout, stackVisualTWhileDismissing } from '../motion/visualT';
import { type DeckValues, isFlyingOut, readDismissFlyKinematics } from './deckValues';

export type StackPose = { kind: 'stack'; visualT: number } & Required<StackLayerPose>;

/** What a card does at one frame. */
export type CardPose =
  | { kind: 'flying'; visualT: number; progress: number }
  | { kind: 'preview'; visualT: number; progress: number; role: PreviewRole }
  | StackPose;

/** How a value gets to that of a new pose. */
export type Change = 'set' | 'animate' | 'keep';

/**
 * The flight comes first because activeIndexSv already points to the next card while the old one
 * is still leaving.
 */
export function selectCardPose(index: number, values: DeckValues): CardPose {
  'worklet';
  const activeIndex = values.activeIndexSv.get();
  const total = values.stackTotalSv.get();
  const dismissingIndex = values.dismissingIndexSv.get();
  if (dismissingIndex === index) {
    const progress = dismissFlyProgressAt(values.dismissElapsedMsSv.get(), readDismissFlyKinematics(values));
    return { kind: 'flying', progress, visualT: stackVisualTWhileDismissing(progress, total) };
  }

  const dir = values.dragPreviewDirSv.get();
  // In a deck of one or two, the card under the finger is among the targets itself.
  if (isStackDragPreviewActive(dir) && index !== activeIndex) {
    const role = previewRoleForTargets(
      index,
      dir,
      values.forwardIncomingSv.get(),
      values.forwardBehindSv.get(),
      values.backIncomingSv.get(),
      values.backBehindSv.get(),
    );
    // A card without a role in this drag falls through and keeps its place in the stack.
    if (role !== HOT_PREVIEW_ROLE_NONE) {
      const progress = stackDragPreviewProgress(values.dragPreviewProgressSv.get(), dir);
      return { kind: 'preview', role, progress, visualT: previewVisualTForRole(role, progress) };
    }
  }

  const flying = isFlyingOut(values);
  const layer = stackCardLayerPose(index, activeIndex, total, flying, dismissingIndex);
  // Here -1 says that no card is flying.
  const dismissOffset = flying ? circularStackOffset(dismissingIndex, activeIndex, total) : -1;
  return { kind: 'stack', ...layer, visualT: stackVisualTForDismissLayout(layer.stackOffset, dismissOffset, flying) };
}

/** How a card in the stack gets to its place (translation and scale) and to its opacity. */
export function layerChange(pose: StackPose, before: CardPose | null): { place: Change; opacity: Change } {
  'worklet';
  // Layer values are not kept up during a flight or preview, so animating from them would start at
  // a stale place.
  if (before?.kind !== 'stack') return { place: 'set', opacity: 'set' };
  // A card that becomes the front one straight from the stack, as after a release without a drag
  // preview, takes its place at once.
  if (pose.stackOffset === 0 && before.stackOffset > 0) return { place: 'set', opacity: 'set' };
  // The card was invisible, so it jumps to its place unseen and then fades in there.
  if (pose.opacity > 0 && before.opacity === 0) return { place: 'set', opacity: 'animate' };

  const moved = pose.translateY !== before.translateY || pose.scale !== before.scale;
  if (moved && pose.opacity === 0) return { place: 'set', opacity: 'set' };
  // The place of the third card can shift while its offset stays 2, as when a flight ends after a
  // swipe back. It then slides, and its opacity is left alone.
  if (moved && pose.stackOffset === 2 && before.stackOffset === 2) return { place: 'animate', opacity: 'keep' };
  return { place: moved ? 'animate' : 'keep', opacity: pose.opacity === before.opacity ? 'keep' : 'animate' };
}

/** Only the card that comes to the front is animated: it reveals its cover. */
export function visualTChange(pose: CardPose, before: CardPose | null): Change {
  'worklet';
  // Previews and flights compute their visual t anew at each frame, so easing on top of that would
  // lag behind.
  if (pose.kind !== 'stack' || !before || before.kind === 'flying') return 'set';
  // Covers both ways to the front: out of a preview after a drag, or directly from a deeper layer.
  if (pose.stackOffset === 0 && (before.kind === 'preview' || before.stackOffset > 0)) return 'animate';
  return before.kind === 'preview' || pose.visualT !== before.visualT ? 'set' : 'keep';
}
