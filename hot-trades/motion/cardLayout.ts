export const HOT_TRADES_CARD_DESIGN_WIDTH = 335;
export const HOT_TRADES_CARD_HEIGHT = 350;
export const HOT_TRADES_CARD_ASPECT = HOT_TRADES_CARD_HEIGHT / HOT_TRADES_CARD_DESIGN_WIDTH;
export const HOT_TRADES_CARD_RADIUS = 26;

/** The daily brief takes the same margin, so that the cards of home line up. */
export const HOT_TRADES_STACK_PAD_X = 14;
export const HOT_TRADES_STACK_PAD_Y = 32;
/** The deck is this much higher than one card. */
export const HOT_TRADES_STACK_EXTRA_HEIGHT = 40;

export interface HotTradesCardLayout {
  cardWidth: number;
  cardLeft: number;
  cardHeight: number;
}

export function hotTradesCardLayout(contentWidth: number): HotTradesCardLayout {
  const cardWidth = Math.max(1, contentWidth - 2 * HOT_TRADES_STACK_PAD_X);
  return { cardWidth, cardLeft: HOT_TRADES_STACK_PAD_X, cardHeight: Math.round(cardWidth * HOT_TRADES_CARD_ASPECT) };
}
