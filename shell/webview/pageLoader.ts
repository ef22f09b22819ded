import { useEffect, useState } from 'react';

import { remainingMs } from '@/service/utils/isWithin';

/** A page that has come this far shows something. */
export const LOADER_PROGRESS_THRESHOLD = 0.3;
const MIN_VISIBLE_MS = 250;
export const MAX_VISIBLE_MS = 12_000;

interface PageLoader {
  show: () => void;
  /** Starts the longest time that the loader may cover a page which reports nothing. */
  armCap: () => void;
  /** Hides the loader, but not before it was visible long enough to be no flicker. */
  requestHide: () => void;
  forceHide: () => void;
  dispose: () => void;
}

/** Decides how long the loading animation covers a web page. It counts as shown from the start. */
export function createPageLoader(setVisible: (visible: boolean) => void): PageLoader {
  let shownAt = Date.now();
  let done = false;
  let delayedHide: ReturnType<typeof setTimeout> | undefined;
  let cap: ReturnType<typeof setTimeout> | undefined;

  const cancelDelayedHide = () => {
    clearTimeout(delayedHide);
    delayedHide = undefined;
  };
  const dispose = () => {
    cancelDelayedHide();
    clearTimeout(cap);
  };
  const forceHide = () => {
    done = true;
    dispose();
    setVisible(false);
  };

  return {
    show: () => {
      cancelDelayedHide();
      done = false;
      shownAt = Date.now();
      setVisible(true);
    },
    armCap: () => {
      clearTimeout(cap);
      cap = setTimeout(forceHide, MAX_VISIBLE_MS);
    },
    requestHide: () => {
      if (done) return;
      const remaining = remainingMs(shownAt, MIN_VISIBLE_MS);
      if (remaining <= 0) forceHide();
      else delayedHide ??= setTimeout(forceHide, remaining);
    },
    forceHide,
    dispose,
  };
}

export function usePageLoader() {
  const [visible, setVisible] = useState(true);
  const [loader] = useState(() => createPageLoader(setVisible));
  useEffect(() => loader.dispose, [loader]);
  return { visible, loader };
}
