import type { HotArtTheme } from './hotCards';

/** The titles of the daily cards keep to it too. */
export const HOT_CARD_TITLE_MAX_LINES = 5;
/** Cards cannot be saved, and their top row keeps no room for such a button. */
export const HOT_CARD_SAVE_BUTTON_VISIBLE = false;

export const HOT_TRADES_CARD_BORDER_WIDTH = 1;
export const HOT_TRADES_CARD_BORDER_COLOR = 'rgba(0, 0, 0, 0.75)';
export const HOT_TRADES_CARD_SHADOW = { elevation: 14 } as const;
export const HOT_STOCK_CHIP_BORDER_RADIUS = 999;

/** The box of the glow, from the card's left and bottom edges. */
export const HOT_TRADES_VOTE_GLOW = { leftAgree: -56, leftDisagree: 18, bottom: -20, width: 210, height: 146 } as const;

export interface HotGlassPreset {
  fill: string;
  border: string;
}

export const HOT_GLASS_META_TAG: HotGlassPreset = { fill: 'rgba(0,0,0,0.38)', border: 'rgba(255,255,255,0.18)' };
export const HOT_GLASS_STOCK_CHIP: HotGlassPreset = {
  fill: 'rgba(255,255,255,0.12)',
  border: 'rgba(255,255,255,0.16)',
};
export const HOT_GLASS_ANALYZE_CTA: HotGlassPreset = {
  fill: 'rgba(255,255,255,0.08)',
  border: 'rgba(255,255,255,0.16)',
};

/** Top, middle and bottom. It lies under the cover, and shows where there is none. */
export const HOT_ART_FALLBACK_GRADIENT: Record<HotArtTheme, readonly [string, string, string]> = {
  macro: ['#d5ddd5', '#6b7177', '#090a0e'],
  tech: ['#d9e6ee', '#2f3140', '#050609'],
  crypto: ['#eee5c9', '#5f4e69', '#08070b'],
  energy: ['#d9ded4', '#5b4e3e', '#080807'],
  fx: ['#dce4df', '#59606b', '#07080b'],
};

export const favoritesPageBackground = () => '#F3F4F9';
