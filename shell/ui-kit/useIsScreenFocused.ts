import { NavigationContext } from 'expo-router/react-navigation';
import { use, useSyncExternalStore } from 'react';

/** False while another screen covers this one. What is drawn outside any screen is never covered. */
export function useIsScreenFocused(): boolean {
  const screen = use(NavigationContext);
  const subscribe = (notify: () => void) => {
    const stops = [screen?.addListener('focus', notify), screen?.addListener('blur', notify)];
    return () => stops.forEach((stop) => stop?.());
  };
  return useSyncExternalStore(subscribe, () => screen?.isFocused() ?? true);
}
