import { NavigationContext } from 'expo-router/react-navigation';
import { use, useEffect, useState } from 'react';

export interface ScreenPresence {
  /** False once the person has gone back. */
  isThere: () => boolean;
  /** Also false while another screen covers it. */
  isInFront: () => boolean;
  /** Opens another screen from this one, once: a second tap comes before the first has taken the focus. */
  openOnce: (open: () => void) => void;
}

function createPresence(isFocused: () => boolean) {
  let isMounted = true;
  let isOpening = false;
  const isInFront = () => isMounted && !isOpening && isFocused();
  return {
    isThere: () => isMounted,
    isInFront,
    openOnce: (open: () => void) => {
      if (!isInFront()) return;
      isOpening = true;
      open();
    },
    setMounted: (value: boolean) => void (isMounted = value),
    noteReturn: () => void (isOpening = false),
  };
}

/** For what a sign-in screen does after a wait. */
export function useScreenPresence(): ScreenPresence {
  const navigation = use(NavigationContext);
  const [presence] = useState(() => createPresence(() => navigation?.isFocused() ?? true));
  useEffect(() => {
    presence.setMounted(true);
    const stopFocus = navigation?.addListener('focus', presence.noteReturn);
    return () => {
      stopFocus?.();
      presence.setMounted(false);
    };
  }, [navigation, presence]);
  return presence;
}
