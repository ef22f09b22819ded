import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { AppState } from 'react-native';

import { type ChatGreetingPeriod, resolveChatGreetingPeriod } from './greeting';

/** Renewed whenever the person comes back to the screen or to the app; it never changes under their eyes. */
export function useChatGreetingPeriod(): ChatGreetingPeriod {
  const [period, setPeriod] = useState(() => resolveChatGreetingPeriod());
  useFocusEffect(
    // Another function would count as another visit.
    useCallback(() => {
      const renew = () => setPeriod(resolveChatGreetingPeriod());
      renew();
      const subscription = AppState.addEventListener('change', (state) => state === 'active' && renew());
      return () => subscription.remove();
    }, []),
  );
  return period;
}
