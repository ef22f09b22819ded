import { useState, useSyncExternalStore } from 'react';

import { isWithin } from '@/service/utils/isWithin';
import { neverChanges } from '@/service/utils/neverChanges';
import { onReturnToApp } from '@/service/utils/onReturnToApp';
import { onClockMoved, serverNow } from '@/service/utils/serverNow';

import { useIsScreenFocused } from './useIsScreenFocused';

const MINUTE_MS = 60_000;

/** Runs while somebody listens, and catches up on what it has missed. */
function createMinuteClock() {
  let now = serverNow();
  function subscribe(notify: () => void) {
    const tick = () => {
      now = serverNow();
      notify();
    };
    if (!isWithin(now, MINUTE_MS, serverNow())) tick();
    const timer = setInterval(tick, MINUTE_MS);
    // On a phone, no timer runs in the background.
    const returns = onReturnToApp(tick);
    const stopListening = onClockMoved(tick);
    return () => {
      clearInterval(timer);
      returns.remove();
      stopListening();
    };
  }
  return { subscribe, read: () => now };
}

/** Renewed every minute and when the app returns, unless the screen is covered. Only another result draws anew. */
function useClock(read: (now: number) => number): number {
  const [clock] = useState(createMinuteClock);
  return useSyncExternalStore(useIsScreenFocused() ? clock.subscribe : neverChanges, () => read(clock.read()));
}

/** The time for texts such as "2 min ago". */
export const useNow = () => useClock((now) => now);

/** The midnight with which this day began, for texts such as "Today". */
export const useToday = () => useClock((now) => new Date(now).setHours(0, 0, 0, 0));
