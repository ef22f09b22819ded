import type { ComponentProps, ReactNode } from 'react';
import { AppState } from 'react-native';
import { SWRConfig } from 'swr';

import { getIsOnline, initCacheReconnect } from '@/service/network';

/** Calls back each time the person returns to the app. */
function onReturn(callback: () => void) {
  let previous = AppState.currentState;
  const subscription = AppState.addEventListener('change', (state) => {
    if (state === 'active' && previous !== 'active') callback();
    previous = state;
  });
  return () => subscription.remove();
}

const CONFIG: ComponentProps<typeof SWRConfig>['value'] = {
  provider: () => new Map(),
  dedupingInterval: 60_000,
  errorRetryCount: 2,
  revalidateOnFocus: true,
  focusThrottleInterval: 5000,
  revalidateOnReconnect: true,
  isOnline: getIsOnline,
  isVisible: () => AppState.currentState === 'active',
  initFocus: onReturn,
  initReconnect: initCacheReconnect,
};

/** Data that screens ask for by a key: kept while the app runs, asked for once a minute at most. */
export const DataCacheProvider = ({ children }: { children: ReactNode }) => (
  <SWRConfig value={CONFIG}>{children}</SWRConfig>
);
