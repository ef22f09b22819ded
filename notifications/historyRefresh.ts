import { notificationWarn } from './notificationLog';

/** A burst of replies leads to one refresh after the last of them. */
const QUIET_MS = 800;

let refreshList: (() => unknown) | undefined;
let timer: ReturnType<typeof setTimeout> | undefined;

/** The history list lends its refresh. Gives the function that takes it back. */
export function registerNotificationHistoryRefresh(refresh: () => unknown) {
  refreshList = refresh;
  return () => {
    if (refreshList === refresh) refreshList = undefined;
  };
}

async function refreshNow() {
  timer = undefined;
  try {
    await refreshList?.();
  } catch (error) {
    notificationWarn('history refresh failed', error);
  }
}

/** For a reply in a chat that the app has not opened yet. */
export function requestNotificationHistoryRefresh() {
  clearTimeout(timer);
  timer = setTimeout(() => void refreshNow(), QUIET_MS);
}
