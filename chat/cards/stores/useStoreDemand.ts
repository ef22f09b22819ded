import { useEffect } from 'react';
import type { StoreApi } from 'zustand';

/** Runs a read that may queue a request: after each drawing and at each change of the store, never while drawing. */
export function useStoreDemand<State>(store: StoreApi<State>, read: (state: State) => void) {
  useEffect(() => {
    read(store.getState());
    return store.subscribe(read);
  });
}
