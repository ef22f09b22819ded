import { create } from 'zustand';

import { useAuthStore } from '@/session/authStore';

import type { HistorySearchResult } from './searchService';

interface DrawerSearchSession {
  /** As typed. */
  query: string;
  results: HistorySearchResult[];
  nextCursor: string | null;
  /** Why the last first page failed, for the person to read. */
  error: string | null;
  /** The query, trimmed, whose hits or failure are held. */
  lastFetchedQuery: string | null;
}

interface DrawerSearchSessionState extends DrawerSearchSession {
  setQuery: (query: string) => void;
  setSearchPage: (
    page: Pick<DrawerSearchSession, 'results' | 'nextCursor' | 'error'> & { fetchedQuery: string },
  ) => void;
  appendSearchPage: (page: Pick<DrawerSearchSession, 'results' | 'nextCursor'>) => void;
  clearSearchResults: () => void;
  resetSession: () => void;
}

const NO_RESULTS = { results: [], nextCursor: null, error: null, lastFetchedQuery: null };

/** The last search stays when its screen closes. */
export const useDrawerSearchSessionStore = create<DrawerSearchSessionState>()((set) => ({
  query: '',
  ...NO_RESULTS,
  setQuery: (query) => set({ query }),
  setSearchPage: ({ fetchedQuery, ...page }) => set({ ...page, lastFetchedQuery: fetchedQuery }),
  appendSearchPage: ({ results, nextCursor }) =>
    set((state) => ({ results: [...state.results, ...results], nextCursor })),
  clearSearchResults: () => set(NO_RESULTS),
  resetSession: () => set({ query: '', ...NO_RESULTS }),
}));

// The next person must not find it, even when the screen is closed at the sign-out.
useAuthStore.subscribe(({ token }, before) => {
  if (!token && before.token) useDrawerSearchSessionStore.getState().resetSession();
});
