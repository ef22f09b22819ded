import { type ComponentType, createElement, useEffect, useState } from 'react';

import { useLatest } from '@/service/utils/useLatest';

const RETRY_MS = 5000;

type LoadView<Props> = () => Promise<ComponentType<Props>>;

/** A view that comes back is there in its first frame. */
const loadedViews = new WeakMap<object, unknown>();

/**
 * Loads a view of a screen that is in motion; nothing until it is there. `lazy` does not serve here: React draws
 * what was suspended in its spare time and begins again at every update, so on a slow phone a text that types
 * itself can hold the view back for long.
 */
export function useLoadedView<Props>(load: LoadView<Props>, onFailure?: () => void): ComponentType<Props> | undefined {
  const latestOnFailure = useLatest(onFailure);
  const [view, setView] = useState(() => loadedViews.get(load) as ComponentType<Props> | undefined);
  useEffect(() => {
    let wanted = true;
    let retry: ReturnType<typeof setTimeout> | undefined;
    const attempt = () =>
      load().then(
        (loaded) => {
          loadedViews.set(load, loaded);
          if (wanted) setView(() => loaded);
        },
        (error: unknown) => {
          console.warn('[view] could not be loaded', error);
          if (!wanted) return;
          latestOnFailure.current?.();
          retry = setTimeout(attempt, RETRY_MS);
        },
      );
    void attempt();
    return () => {
      wanted = false;
      clearTimeout(retry);
    };
  }, [load, latestOnFailure]);
  return view;
}

/** The same as a component, whose code is loaded when it is first drawn. */
export function viewOnDemand<Props extends object>(load: LoadView<Props>) {
  return function ViewOnDemand(props: Props) {
    const view = useLoadedView(load);
    return view ? createElement(view, props) : null;
  };
}
