import { initCacheReconnect } from '../network';
import { onReturnToApp } from './onReturnToApp';

/** Calls back when the app or the network comes back: what was read before may have aged, or failed, meanwhile. */
export function onReturnOrReconnect(listener: () => void): () => void {
  const returns = onReturnToApp(listener);
  const stopNetwork = initCacheReconnect(listener);
  return () => {
    returns.remove();
    stopNetwork();
  };
}
