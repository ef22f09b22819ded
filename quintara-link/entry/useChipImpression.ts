import { useIsFocused, useNavigation, useRoute } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';

import { trackAccountChipImpression, trackQuintaraBindCardExposure } from '@/analytics/cardTrackers';
import { useCurrentPageId } from '@/analytics/currentPage';
import type { AccountState } from '@/analytics/flowIds';

export const CHIP_PLACEMENT = 'above_input';

// By route key, outside the component: a screen may mount its chip anew without losing the focus.
const reportedStates = new Map<string, AccountState>();
const blurListenerRemovals = new Map<string, () => void>();

function removeBlurListener(routeKey: string) {
  blurListenerRemovals.get(routeKey)?.();
  blurListenerRemovals.delete(routeKey);
}

/** Reports each state of the chip once for each focus of its screen. */
export function useChipImpression(accountState: AccountState | undefined, labelKey: string) {
  const { key } = useRoute();
  const navigation = useNavigation();
  const focused = useIsFocused();
  const pageId = useCurrentPageId();

  const report = useEffectEvent((account_state: AccountState) => {
    const page_id = pageId ?? undefined;
    trackAccountChipImpression({ account_state, page_id, placement: CHIP_PLACEMENT, account_label: labelKey });
    if (account_state === 'unbound') trackQuintaraBindCardExposure({ card_type: 'input_entry' });
  });

  useEffect(() => {
    if (!focused) {
      reportedStates.delete(key);
    } else if (accountState && accountState !== reportedStates.get(key)) {
      reportedStates.set(key, accountState);
      report(accountState);
    }
  }, [focused, accountState, key]);

  useEffect(() => {
    removeBlurListener(key);
    return () => {
      const forget = () => {
        reportedStates.delete(key);
        removeBlurListener(key);
      };
      if (navigation.isFocused()) blurListenerRemovals.set(key, navigation.addListener('blur', forget));
      else forget();
    };
  }, [key, navigation]);
}
