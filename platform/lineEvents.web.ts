/** Chromium tells of an outage through these events only. */
export function onLineEvent(listener: () => void) {
  window.addEventListener('online', listener);
  window.addEventListener('offline', listener);
}
