import type { SkillCard } from '@/chat/engine/skillCards';

export const CARD_WIDTH = 140;
export const CARD_HEIGHT = 52;
export const CARD_GAP = 12;
export const CARD_STRIDE = CARD_WIDTH + CARD_GAP;

/** Where a pressed card stands in the window. */
export interface QuickActionSourceLayout {
  x: number;
  y: number;
  width: number;
  height: number;
  anchorTopY: number;
  anchorBottomY: number;
}

export type QuickActionPress = (card: SkillCard, layout: QuickActionSourceLayout, cardPosition: number) => void;

export const cardLayoutAt = (x: number, y: number): QuickActionSourceLayout => ({
  x,
  y,
  width: CARD_WIDTH,
  height: CARD_HEIGHT,
  anchorTopY: y,
  anchorBottomY: y + CARD_HEIGHT,
});

/** Enough copies of the list, each `singleSetW` wide, to cover the width while the track is shifted by a whole one. */
export const copiesToFill = (width: number, singleSetW: number) => Math.max(2, Math.ceil(width / singleSetW) + 1);
