/*
 * Gives React components the shared tool presentation state, either just to read it or to load it
 * for a mode and locale as well.
 */
import { useEffect, useEffectEvent } from 'react';
import { useStore } from 'zustand';

import {
  loadToolPresentation,
  type ToolPresentationFetch,
  type ToolPresentationOptions,
  type ToolPresentationState,
  toolPresentationStore,
} from './toolPresentationState';

export * from './toolPresentationState';

export const useToolPresentation = () => useStore(toolPresentationStore);

export function useLoadToolPresentation(
  fetch: ToolPresentationFetch,
  { enabled = true, locale, mode = 'pro' }: ToolPresentationOptions & { enabled?: boolean } = {},
): ToolPresentationState {
  // Calls the newest fetch without being a dependency, so an inline function does not start a load
  // on each render.
  const load = useEffectEvent((options: ToolPresentationOptions) => void loadToolPresentation(fetch, options));
  useEffect(() => {
    if (enabled) load({ locale, mode });
  }, [enabled, locale, mode]);
  return useToolPresentation();
}
