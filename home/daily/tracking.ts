import {
  trackDailyCardClick,
  trackEduCardActionClick,
  trackEduCardImpression,
  trackEduCardToChat,
  trackHoldingCardActionClick,
  trackHoldingCardImpression,
  trackHoldingCardToChat,
  trackMorningCardActionClick,
  trackMorningCardImpression,
  trackMorningCardToChat,
} from '@/analytics/cardTrackers';
import type { ChatEntrySource, PendingDailyCardChat } from '@/analytics/funnelContext';

import { formatDailyCardPushDate } from './cardTime';
import type { FeedCard } from './feedCards';

/** Which button started a chat. The actions of an education card count as "cta". */
export type DailyCardChatSource = PendingDailyCardChat['entrySource'];

const MORNING = 'daily_report_card';
const HOLDING = 'positions_card';
const EDU = 'investor_education_card';

export const isEduFeedCard = (tag?: string | null) => tag === EDU;

/** Leaves out absent values and empty texts; an empty list is a value. */
export const omitUndefined = (properties: Record<string, unknown>) =>
  Object.fromEntries(Object.entries(properties).filter(([, value]) => value !== undefined && value !== ''));

/** Counted from 1; a card that has left the list counts as the first. */
export const resolveDailyCardDisplayIndex = (cards: readonly FeedCard[], card: FeedCard) =>
  Math.max(1, cards.findIndex(({ id }) => id === card.id) + 1);

export function trackDailyCardImpression(card: FeedCard, cards: readonly FeedCard[]) {
  const { tag, card_form: form, event_types: event_type } = card;
  const position = resolveDailyCardDisplayIndex(cards, card);
  const exposure = { card_id: String(card.id), card_position: position, is_visible_exposure: true };
  if (tag === MORNING) {
    trackMorningCardImpression(omitUndefined({ form, event_type, ...exposure }));
  } else if (tag === HOLDING) {
    const symbol = card.symbol[0];
    trackHoldingCardImpression(omitUndefined({ form, symbol, event_type, daily_card_index: position, ...exposure }));
  } else if (tag === EDU) {
    const push_date = formatDailyCardPushDate(card.card_time);
    trackEduCardImpression(omitUndefined({ card_form: form, push_date, ...exposure }));
  }
}

export function trackDailyCardClickAction(
  card: FeedCard,
  cards: readonly FeedCard[],
  action: 'prev' | 'next' | 'card_body',
) {
  trackDailyCardClick(
    omitUndefined({
      card_form: card.tag === HOLDING ? 'holding' : card.tag === EDU ? 'edu' : 'morning',
      action,
      symbol: card.symbol[0],
      card_index: resolveDailyCardDisplayIndex(cards, card),
      card_id: String(card.id),
    }),
  );
}

export function trackDailyCardActionClick(card: FeedCard, press: { buttonText: string; actionIndex: number }) {
  const { tag, card_form: form } = card;
  const button = { button_text: press.buttonText, index: press.actionIndex + 1 };
  if (tag === MORNING) trackMorningCardActionClick(omitUndefined({ ...button, form }));
  else if (tag === HOLDING) trackHoldingCardActionClick(omitUndefined({ ...button, form }));
  else if (tag === EDU) trackEduCardActionClick(omitUndefined({ ...button, card_form: form }));
}

export function trackDailyCardToChat({ tag, entrySource: entry_source, symbol, cardForm }: PendingDailyCardChat) {
  if (tag === MORNING) trackMorningCardToChat({ entry_source });
  else if (tag === HOLDING) trackHoldingCardToChat(omitUndefined({ entry_source, symbol }));
  else if (tag === EDU) trackEduCardToChat(omitUndefined({ card_form: cardForm }));
}

export const buildPendingDailyCardChat = (card: FeedCard, source: DailyCardChatSource): PendingDailyCardChat => ({
  tag: card.tag,
  entrySource: source,
  cardForm: card.card_form,
  eventTypes: card.event_types,
  symbol: card.symbol[0],
});

export function resolveDailyCardChatEntrySource(source: DailyCardChatSource): ChatEntrySource {
  if (source === 'why') return 'daily_card_why';
  return source === 'action' ? 'daily_card_action' : 'daily_card_cta';
}
