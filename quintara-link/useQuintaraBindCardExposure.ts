import { useIsFocused } from 'expo-router';
import { useEffect } from 'react';

import { trackQuintaraBindCardExposure } from '@/analytics/cardTrackers';
import { useLatest } from '@/service/utils/useLatest';

/** Reports an offer to link the account once each time it comes into sight on the focused screen. */
export function useQuintaraBindCardExposure(visible: boolean, card: { card_type: string; chat_id?: string }) {
  const seen = useIsFocused() && visible;
  const latestCard = useLatest(card);
  useEffect(() => {
    if (seen) trackQuintaraBindCardExposure(latestCard.current);
  }, [seen, latestCard]);
}
