import { useEffect } from 'react';

import { onReturnOrReconnect } from '@/service/utils/onReturnOrReconnect';
import { useIsScreenFocused } from '@/shell/ui-kit/useIsScreenFocused';

import { syncQuietly } from '../../core/store';

/** Figures that the person comes back to may be hours old, and a phone often wakes before its network. */
export function useSyncOnReturn() {
  const isFocused = useIsScreenFocused();
  useEffect(() => (isFocused ? onReturnOrReconnect(() => void syncQuietly('auto')) : undefined), [isFocused]);
}
