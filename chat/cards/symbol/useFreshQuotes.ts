import { useEffect, useEffectEvent, useRef } from 'react';

import { onReturnOrReconnect } from '@/service/utils/onReturnOrReconnect';
import { useRetries } from '@/service/utils/useRetries';
import { useIsScreenFocused } from '@/shell/ui-kit/useIsScreenFocused';

import { useTickerStore } from '../stores/tickerStore';

/** Asks for quotes again when the person returns to them, and for those whose read has failed. */
export function useFreshQuotes(symbols: readonly string[]) {
  const isShown = useIsScreenFocused();
  const wasCovered = useRef(false);
  // Also while it loads: otherwise each try would start the pauses between them anew.
  const isMissing = useTickerStore(({ latestMap }) => symbols.some((symbol) => !latestMap.has(symbol.trim())));
  const { refresh } = useTickerStore.getState();
  const refreshAll = useEffectEvent(() => refresh(symbols));

  useRetries(isShown && isMissing, () => refresh(symbols, true));
  useEffect(() => {
    if (!isShown) return;
    if (wasCovered.current) refreshAll();
    const stopListening = onReturnOrReconnect(() => refreshAll());
    return () => {
      wasCovered.current = true;
      stopListening();
    };
  }, [isShown]);
}
