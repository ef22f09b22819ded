import { trackHotCardClick } from '@/analytics/cardTrackers';
import { useTrackCta } from '@/analytics/currentPage';
import { veltaSensorsContext } from '@/analytics/funnelContext';
import { consumeTapToDismissKeyboard } from '@/home/keyboardTap';
import { hapticAskVeltaTap } from '@/shell/ui-kit/haptics';

import { buildHotCardAskVeltaPrompt } from '../askPrompt';
import type { HotCard } from '../hotCards';

/** Starts a chat with the prompt. The card does not wait for the outcome. */
export type AskFromHotCard = (prompt: string) => unknown;

/** What the impression of a card and a tap on it both report. Positions count from 1. */
export const describeHotCard = ({ feedId, tag, stocks }: HotCard, position: number) => ({
  card_id: feedId,
  tag,
  symbol: stocks[0]?.symbol || undefined,
  card_position: position,
  page_id: 'app_home' as const,
});

/** The two ways to ask about a card: its button asks at once, its text first closes an open keyboard. */
export function useHotCardAsk(card: HotCard, cardPosition: number, onAskVelta: AskFromHotCard) {
  const trackCta = useTrackCta();

  function ask() {
    const symbol = card.stocks[0]?.symbol ?? '';
    veltaSensorsContext.setPendingHotCardAsk({ cardId: card.feedId, tag: card.tag, symbol });
    veltaSensorsContext.setChatEntrySource('hotcard_ask');
    trackCta({ btn_name: 'btn_hot_ask_velta', placement: 'home_hot_card', target: symbol });
    onAskVelta(buildHotCardAskVeltaPrompt(card));
  }

  function askByText() {
    if (consumeTapToDismissKeyboard()) return;
    hapticAskVeltaTap();
    trackHotCardClick({ ...describeHotCard(card, cardPosition), action: 'card_body' });
    ask();
  }

  return { ask, askByText };
}
