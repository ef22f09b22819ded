import { clamp } from '@/service/utils/clamp';

export const MENU_WIDTH = 168;
const MENU_GAP = 10;
export const MENU_ITEM_HEIGHT = 44;
export const MENU_PADDING = 5;
const MENU_DIVIDER_HEIGHT = 5;

export const getUserMessageMenuHeight = (itemCount: number) =>
  MENU_ITEM_HEIGHT * Math.max(itemCount, 1) + (itemCount === 2 ? MENU_DIVIDER_HEIGHT : 0) + 2 * MENU_PADDING;

interface UserMessageMenuSpace {
  bubbleY: number;
  bubbleHeight: number;
  screenHeight: number;
  menuHeight?: number;
  gap?: number;
  edgePad?: number;
  /** Covered by the composer. */
  bottomInset?: number;
  /** Covered by the header. */
  topInset?: number;
}

/** True when the menu opens below the message, false when above. It prefers the side towards the middle. */
export function resolveUserMessageMenuPlacement({
  bubbleY,
  bubbleHeight,
  screenHeight,
  menuHeight = 104,
  gap = MENU_GAP,
  edgePad = 8,
  bottomInset = 0,
  topInset = 0,
}: UserMessageMenuSpace): boolean {
  const below = Math.max(0, screenHeight - bubbleY - bubbleHeight - edgePad - Math.max(0, bottomInset));
  const above = Math.max(0, bubbleY - edgePad - Math.max(0, topInset));
  const needed = menuHeight + gap;
  if (below >= needed && above >= needed) return bubbleY + bubbleHeight / 2 < screenHeight / 2;
  if (below >= needed || above >= needed) return below >= needed;
  return below > above;
}

/** Where the menu begins, counted from the top of the message. It lies over a message that leaves it no room beside. */
export function getUserMessageMenuTop(space: UserMessageMenuSpace & { menuHeight: number }): number {
  const { bubbleY, bubbleHeight, screenHeight, menuHeight, gap = MENU_GAP, edgePad = 8 } = space;
  const { bottomInset = 0, topInset = 0 } = space;
  const beside = resolveUserMessageMenuPlacement(space) ? bubbleHeight + gap : -gap - menuHeight;
  const highest = Math.max(0, topInset) + edgePad;
  const lowest = screenHeight - Math.max(0, bottomInset) - edgePad - menuHeight;
  return clamp(bubbleY + beside, highest, Math.max(highest, lowest)) - bubbleY;
}
