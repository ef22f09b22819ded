import { useCallback } from 'react';

import { type CtaDescriptor, type PageId, resolvePageId } from './pages';
import { trackCtaClick } from './trackers';

// Loaded at first use: code outside screens reports buttons too, and its tests run without a router.
const router = () => require('expo-router') as typeof import('expo-router');

let currentPageId: PageId | null = null;

export function setCurrentPageId(pageId: PageId | null) {
  currentPageId = pageId;
}

export const getCurrentPageId = (): PageId | null => currentPageId;

/** The route with its groups, such as "/(tabs)/chat/[chatId]". */
export function useRoutePath(): string {
  const segments: readonly string[] = router().useSegments();
  return `/${segments.join('/')}`;
}

export const useCurrentPageId = (): PageId | null => resolvePageId('app', useRoutePath())?.page_id ?? null;

function trackCta(cta: CtaDescriptor, fallbackPageId: PageId | null) {
  const page_id = cta.page_id || fallbackPageId;
  if (page_id) trackCtaClick({ ...cta, page_id });
}

/** Reports a button of the screen that calls this. The reporter stays the same while the route's page does. */
export function useTrackCta(): (cta: CtaDescriptor) => void {
  const pageId = useCurrentPageId();
  return useCallback((cta: CtaDescriptor) => trackCta(cta, pageId), [pageId]);
}

/** The same for code outside screens. */
export const trackCtaFromCurrentPage = (cta: CtaDescriptor) => trackCta(cta, currentPageId);
