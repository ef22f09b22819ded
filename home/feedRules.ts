import type { HomeRefresher, RegisterHomeRefresh } from './autoRefresh';

/** A card's place in the feed's content. */
export interface FeedCardFrame {
  top: number;
  height: number;
}

/** Further down, the band of skill cards is out of sight. */
export const MARQUEE_PAUSE_OFFSET = 120;

/** The top of the open Pro card, which holds its own back button. */
const CARD_TOP_BAND = 52;
const LEAST_CARD_IN_VIEW = 80;
const FIELD_ABOVE_KEYBOARD = 28;
const FIELD_BELOW_HEADER = 20;

/** The card's own back button has gone under the header, while the card still fills the screen. */
export function needsFloatingBack(frame: FeedCardFrame | null, offset: number, topInset: number): boolean {
  if (!frame) return false;
  const top = frame.top - offset;
  return top + CARD_TOP_BAND < topInset && top + frame.height > topInset + LEAST_CARD_IN_VIEW;
}

/** Whether any of a card shows below the header; one that is not laid out yet may. */
export function isInView(frame: FeedCardFrame | null, offset: number, topInset: number, viewHeight: number): boolean {
  if (!frame) return true;
  const top = frame.top - offset;
  return top < viewHeight && top + frame.height > topInset;
}

/** How far the feed scrolls to lift a field above the keyboard; 0 when it may stay. */
export function scrollToClearKeyboard(windowY: number, height: number, keyboardTop: number): number {
  const overlap = windowY + height + FIELD_ABOVE_KEYBOARD - keyboardTop;
  return overlap > 1 ? overlap : 0;
}

/** How far the feed scrolls to bring a field just under the header; 0 when it may stay. */
export function scrollToReveal(windowY: number, topInset: number): number {
  const distance = windowY - (topInset + FIELD_BELOW_HEADER);
  return Math.abs(distance) < 4 ? 0 : distance;
}

/** One slot for the refresher of each section. */
export function createRefreshSlots() {
  const refreshers = new Map<string, HomeRefresher | null>();
  const slot =
    (section: string): RegisterHomeRefresh =>
    (refresher) =>
      void refreshers.set(section, refresher);

  return {
    skills: slot('skills'),
    hotTrades: slot('hotTrades'),
    brief: slot('brief'),
    pro: slot('pro'),
    /** Ends with the last refresher or at the first failure; the others go on by themselves. */
    async refreshAll() {
      try {
        await Promise.all([...refreshers.values()].map(async (refresh) => refresh?.()));
      } catch (error) {
        console.warn('[home-refresh] pull refresh failed', error);
      }
    },
  };
}
