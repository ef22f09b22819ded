import { useEffect } from 'react';

import { onReturnToApp } from '@/service/utils/onReturnToApp';
import { useIsScreenFocused } from '@/shell/ui-kit/useIsScreenFocused';

import { syncQuietly } from '../../core/store';

/** Figures that the person comes back to may be hours old. */
export function useSyncOnReturn() {
  const isFocused = useIsScreenFocused();
  useEffect(() => {
    if (!isFocused) return undefined;
    const returns = onReturnToApp(() => void syncQuietly('auto'));
    return () => returns.remove();
  }, [isFocused]);
}
