import { useEffect, useEffectEvent, useSyncExternalStore } from 'react';

import {
  getToolPresentation,
  loadToolPresentation,
  subscribeToolPresentation,
  type ToolPresentationFetch,
  type ToolPresentationOptions,
  type ToolPresentationState,
} from './toolPresentationState';

export * from './toolPresentationState';

export const useToolPresentation = () => useSyncExternalStore(subscribeToolPresentation, getToolPresentation);

export function useLoadToolPresentation(
  fetch: ToolPresentationFetch,
  { enabled = true, locale, mode = 'pro' }: ToolPresentationOptions & { enabled?: boolean } = {},
): ToolPresentationState {
  const load = useEffectEvent((options: ToolPresentationOptions) => void loadToolPresentation(fetch, options));
  useEffect(() => {
    if (enabled) load({ locale, mode });
  }, [enabled, locale, mode]);
  return useToolPresentation();
}
