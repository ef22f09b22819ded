import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { AppState } from 'react-native';

export type ChatGreetingPeriod = 'morning' | 'afternoon' | 'evening';

export function resolveChatGreetingPeriod(date = new Date()): ChatGreetingPeriod {
  const hour = date.getHours();
  if (hour >= 5 && hour < 12) return 'morning';
  return hour >= 12 && hour < 18 ? 'afternoon' : 'evening';
}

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
