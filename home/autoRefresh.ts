import type { AppLocale } from '@/i18n/appLocale';
import { registerLogoutStep } from '@/session/logoutSteps';

/** Asks for a section's data again. Returning nothing counts as done. */
export type HomeRefresher = () => unknown;
/** How a section hands its refresher to the feed; null takes it back. */
export type RegisterHomeRefresh = (refresher: HomeRefresher | null) => void;

export interface HomeAutoRefreshSourceState {
  /** Whose data the source last loaded or began to load, and in which language. */
  userId: string | null;
  locale: AppLocale;
  lastRefreshAt: number;
  inFlight: Promise<void> | null;
}

export interface HomeAutoRefreshOptions {
  enabled?: boolean;
  refreshOnFocus?: boolean;
  /** Without it the source never counts as stale. */
  staleTimeMs?: number;
}

interface RefreshCheck extends HomeAutoRefreshOptions {
  refresh: HomeRefresher;
  sourceId: string;
  userId: string | null;
  locale: AppLocale;
}

const sources = new Map<string, HomeAutoRefreshSourceState>();

export function ensureHomeAutoRefreshSourceState(sourceId: string, userId: string | null, locale: AppLocale) {
  const state = sources.get(sourceId) ?? { userId, locale, lastRefreshAt: Date.now(), inFlight: null };
  sources.set(sourceId, state);
  return state;
}

export function markHomeAutoRefreshSource(sourceId: string, userId: string | null, locale: AppLocale, at = Date.now()) {
  Object.assign(ensureHomeAutoRefreshSourceState(sourceId, userId, locale), { userId, locale, lastRefreshAt: at });
}

export function resetHomeAutoRefreshState() {
  sources.clear();
}

/** Starts the refresh of a source when it is due, unless one is running. */
export function refreshHomeSourceIfDue(check: RefreshCheck) {
  const { refresh, sourceId, userId, locale, enabled = true, refreshOnFocus = false, staleTimeMs = Infinity } = check;
  if (!enabled || !userId) return;
  const state = ensureHomeAutoRefreshSourceState(sourceId, userId, locale);
  const identityChanged = state.userId !== userId || state.locale !== locale;
  const stale = Date.now() - state.lastRefreshAt >= staleTimeMs;
  if (state.inFlight || !(refreshOnFocus || identityChanged || stale)) return;

  const run = async () => {
    await refresh();
    Object.assign(state, { userId, locale, lastRefreshAt: Date.now() });
  };
  Object.assign(state, { userId, locale });
  state.inFlight = run()
    .catch((error: unknown) => console.warn(`[home-refresh] ${sourceId} refresh failed`, error))
    .finally(() => (state.inFlight = null));
}

registerLogoutStep('homeRefresh', resetHomeAutoRefreshState);
