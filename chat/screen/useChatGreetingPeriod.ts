import { useEffect, useState } from 'react';
import { AppState } from 'react-native';

import { useIsScreenFocused } from '@/shell/ui-kit/useIsScreenFocused';

import { type ChatGreetingPeriod, resolveChatGreetingPeriod } from './greeting';

/** Renewed whenever the person comes back to the screen or to the app; it never changes under their eyes. */
export function useChatGreetingPeriod(): ChatGreetingPeriod {
  const [period, setPeriod] = useState(() => resolveChatGreetingPeriod());
  const isFocused = useIsScreenFocused();
  useEffect(() => {
    if (!isFocused) return;
    const renew = () => setPeriod(resolveChatGreetingPeriod());
    renew();
    const subscription = AppState.addEventListener('change', (state) => state === 'active' && renew());
    return () => subscription.remove();
  }, [isFocused]);
  return period;
}
