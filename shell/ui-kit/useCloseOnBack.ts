import { useEffect, useEffectEvent } from 'react';

import { onBackPress } from '@/platform/backButton';

/** While a sheet or a menu is open, the back button closes it and does nothing else. */
export function useCloseOnBack(isOpen: boolean, close: () => void) {
  const onBack = useEffectEvent(close);
  useEffect(() => {
    if (!isOpen) return undefined;
    return onBackPress(() => {
      onBack();
      return true;
    });
  }, [isOpen]);
}
