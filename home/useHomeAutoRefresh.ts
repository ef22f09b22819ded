import { useEffect } from 'react';
import { AppState } from 'react-native';

import { useLocaleStore } from '@/i18n/localeStore';
import { useLatest } from '@/service/utils/useLatest';
import { useAuthStore } from '@/session/authStore';
import { useIsScreenFocused } from '@/shell/ui-kit/useIsScreenFocused';

import {
  type HomeAutoRefreshOptions,
  type HomeRefresher,
  refreshHomeSourceIfDue,
  type RegisterHomeRefresh,
} from './autoRefresh';

/** Refreshes a source when its screen gains the focus, and when the app returns while the screen has it. */
export function useHomeAutoRefresh(refresh: HomeRefresher, sourceId: string, options: HomeAutoRefreshOptions = {}) {
  const userId = useAuthStore((state) => state.userId);
  const locale = useLocaleStore((state) => state.locale);
  const checkRef = useLatest({ ...options, refresh, sourceId, userId, locale });

  const focused = useIsScreenFocused();
  useEffect(() => {
    if (!focused) return;
    refreshHomeSourceIfDue(checkRef.current);
    let previous = AppState.currentState;
    const subscription = AppState.addEventListener('change', (state) => {
      if (state === 'active' && previous !== 'active') refreshHomeSourceIfDue(checkRef.current);
      previous = state;
    });
    return () => subscription.remove();
  }, [focused, checkRef]);
}

/** Lets a pull of the feed run this refresher for as long as the section shows. */
export function useRegisteredRefresh(refresh: HomeRefresher, onRegisterRefresh?: RegisterHomeRefresh) {
  useEffect(() => {
    onRegisterRefresh?.(refresh);
    return () => onRegisterRefresh?.(null);
  }, [refresh, onRegisterRefresh]);
}
