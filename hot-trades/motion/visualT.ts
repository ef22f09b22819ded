// A card's visual t is 1 in front and smaller further back. How faded and dimmed it looks follows from that alone.

import { lerp } from './interpolation';
import { STACK_HIDDEN_LAYOUT_OFFSET } from './stackLayers';

export function stackVisualTForOffset(offset: number): number {
  'worklet';
  if (offset <= 0) return 1;
  if (offset === 1) return 0.72;
  return offset === 2 ? 0.58 : 0.5;
}

/** During a swipe back, the card that keeps the second layer keeps its look too. */
export function stackVisualTForDismissLayout(
  stackOffset: number,
  dismissStackOffset: number,
  dismissFlyActive: boolean,
): number {
  'worklet';
  const isHeld = dismissFlyActive && dismissStackOffset === 1 && stackOffset === 2;
  return stackVisualTForOffset(isHeld ? 1 : stackOffset);
}

export const lerpStackVisualT = lerp;

/** The flying card takes on the look of the last one in the stack. */
export function stackVisualTWhileDismissing(progress: number, total: number): number {
  'worklet';
  return lerpStackVisualT(1, stackVisualTForOffset(total > 1 ? total - 1 : STACK_HIDDEN_LAYOUT_OFFSET), progress);
}

export function contentOpacityForVisualT(visualT: number): number {
  'worklet';
  return 0.42 + 0.58 * visualT;
}

export function contentDimOverlayAlpha(visualT: number): number {
  'worklet';
  const alpha = (1 - visualT) * 0.35;
  return alpha > 0.001 ? Math.round(Math.min(alpha, 1) * 1000) / 1000 : 0;
}
