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
    const now = Date.now();
    if (now - lastRun < interval) return;
    lastRun = now;
    run(...args);
  };
}
