export interface StackLayerPose {
  translateY: number;
  scale: number;
  opacity: number;
  zIndex: number;
  /** How many cards lie between this one and the front, where the pose was worked out for a card. */
  stackOffset?: number;
}

type HotStackLayerKey = 'active' | 'next' | 'next2' | 'hidden';

/** The cards behind the active one peek out above it. */
export const HOT_STACK_LAYER: Readonly<Record<HotStackLayerKey, Readonly<StackLayerPose>>> = {
  active: { translateY: 0, scale: 1, opacity: 1, zIndex: 8 },
  next: { translateY: -22, scale: 0.972, opacity: 0.76, zIndex: 6 },
  next2: { translateY: -44, scale: 0.944, opacity: 0.42, zIndex: 4 },
  hidden: { translateY: -66, scale: 0.92, opacity: 0, zIndex: 1 },
};

export const HOT_STACK_ACTIVE_TRANSLATE_Y = HOT_STACK_LAYER.active.translateY;
export const HOT_STACK_ACTIVE_SCALE = HOT_STACK_LAYER.active.scale;
export const HOT_STACK_ACTIVE_OPACITY = HOT_STACK_LAYER.active.opacity;
export const HOT_STACK_ACTIVE_Z_INDEX = HOT_STACK_LAYER.active.zIndex;
export const HOT_STACK_NEXT_TRANSLATE_Y = HOT_STACK_LAYER.next.translateY;
export const HOT_STACK_NEXT_SCALE = HOT_STACK_LAYER.next.scale;
export const HOT_STACK_NEXT_OPACITY = HOT_STACK_LAYER.next.opacity;
export const HOT_STACK_NEXT_Z_INDEX = HOT_STACK_LAYER.next.zIndex;
export const HOT_STACK_NEXT2_TRANSLATE_Y = HOT_STACK_LAYER.next2.translateY;
export const HOT_STACK_NEXT2_SCALE = HOT_STACK_LAYER.next2.scale;
export const HOT_STACK_NEXT2_OPACITY = HOT_STACK_LAYER.next2.opacity;
export const HOT_STACK_NEXT2_Z_INDEX = HOT_STACK_LAYER.next2.zIndex;
export const HOT_STACK_HIDDEN_TRANSLATE_Y = HOT_STACK_LAYER.hidden.translateY;
export const HOT_STACK_HIDDEN_SCALE = HOT_STACK_LAYER.hidden.scale;
export const HOT_STACK_HIDDEN_OPACITY = HOT_STACK_LAYER.hidden.opacity;
export const HOT_STACK_HIDDEN_Z_INDEX = HOT_STACK_LAYER.hidden.zIndex;

export const HOT_STACK_LAYER_GAP = 22;
export const STACK_HIDDEN_LAYOUT_OFFSET = 3;

/** 0 for the active card, `length` - 1 for the one before it. */
export function circularStackOffset(index: number, activeIdx: number, length: number): number {
  'worklet';
  return (index - activeIdx + length) % length;
}

export function hotStackLayerKeyForOffset(offset: number): HotStackLayerKey {
  'worklet';
  if (offset === 0) return 'active';
  if (offset === 1) return 'next';
  return offset === 2 ? 'next2' : 'hidden';
}

export function stackLayerAtOffset(offset: number): StackLayerPose {
  'worklet';
  return HOT_STACK_LAYER[hotStackLayerKeyForOffset(offset)];
}

/** From this offset on, cards stay invisible until the dismissed one has flown out. */
export function dismissDeferStackOffsetFrom(dismissStackOffset: number): number {
  'worklet';
  return dismissStackOffset === 1 ? 3 : 2;
}

/** The pose of a card that is not itself flying out. The deck has at least one card. */
export function stackCardLayerPose(
  cardIndex: number,
  activeIdx: number,
  total: number,
  dismissFlyActive: boolean,
  dismissingIndex: number,
): Required<StackLayerPose> {
  'worklet';
  const stackOffset = circularStackOffset(cardIndex, activeIdx, total);
  if (stackOffset < STACK_HIDDEN_LAYOUT_OFFSET && dismissFlyActive && dismissingIndex >= 0) {
    const dismissOffset = circularStackOffset(dismissingIndex, activeIdx, total);
    if (stackOffset >= dismissDeferStackOffsetFrom(dismissOffset)) {
      return { ...HOT_STACK_LAYER.next2, opacity: 0, stackOffset };
    }
    // A swipe back pushes this card one layer away; it waits with that until the flight is over.
    if (dismissOffset === 1 && stackOffset === 2) return { ...HOT_STACK_LAYER.next, stackOffset };
  }
  return { ...stackLayerAtOffset(stackOffset), stackOffset };
}
