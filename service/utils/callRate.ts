import { isWithin } from './isWithin';

/** Calls the function once the calls have paused for `wait` milliseconds, with the arguments of the last one. */
export function debounce<Args extends unknown[]>(run: (...args: Args) => unknown, wait: number) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  return (...args: Args): void => {
    clearTimeout(timer);
    timer = setTimeout(() => run(...args), wait);
  };
}

/** Calls the function at once, and drops further calls until `interval` milliseconds have passed. */
export function throttle<Args extends unknown[]>(run: (...args: Args) => unknown, interval: number) {
  let lastRun = -Infinity;
  return (...args: Args): void => {
    if (isWithin(lastRun, interval)) return;
    lastRun = Date.now();
    run(...args);
  };
}
