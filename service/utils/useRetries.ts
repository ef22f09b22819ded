import { useEffect, useEffectEvent } from 'react';

/** Counted from the failure. */
const RETRY_TIMES_MS = [3000, 10_000, 30_000, 60_000, 120_000, 300_000];

/** Tries again, with growing pauses and for five minutes at most, while something has failed. */
export function useRetries(hasFailed: boolean, retry: () => unknown) {
  const tryAgain = useEffectEvent(retry);
  useEffect(() => {
    if (!hasFailed) return undefined;
    const timers = RETRY_TIMES_MS.map((time) => setTimeout(() => tryAgain(), time));
    return () => timers.forEach(clearTimeout);
  }, [hasFailed]);
}
