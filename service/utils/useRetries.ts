import { useEffect, useEffectEvent } from 'react';

const FIRST_PAUSE_MS = 3000;
const LONGEST_PAUSE_MS = 30_000;

/** Tries again, with growing pauses, for as long as something has failed. */
export function useRetries(hasFailed: boolean, retry: () => unknown) {
  const tryAgain = useEffectEvent(retry);
  useEffect(() => {
    if (!hasFailed) return undefined;
    let timer: ReturnType<typeof setTimeout>;
    const wait = (pauseMs: number) => {
      timer = setTimeout(() => {
        wait(Math.min(pauseMs * 2, LONGEST_PAUSE_MS));
        tryAgain();
      }, pauseMs);
    };
    wait(FIRST_PAUSE_MS);
    return () => clearTimeout(timer);
  }, [hasFailed]);
}
