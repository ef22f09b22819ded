import { useEffect, useRef } from 'react';

import { setCurrentPageId, useRoutePath } from './currentPage';
import { logFirebaseScreenView } from './delivery/firebase';
import { type PageId, resolvePageId } from './pages';
import { trackPageView } from './trackers';

/** Reports each page that the route reaches. A detour over a route without a page counts as no move. */
export function usePageViewTracking() {
  const path = useRoutePath();
  const lastReported = useRef<PageId | undefined>(undefined);

  useEffect(() => {
    const page = resolvePageId('app', path);
    setCurrentPageId(page?.page_id ?? null);
    if (!page || page.page_id === lastReported.current) return;
    const { page_id, page_type, page_path } = page;
    trackPageView({ page_id, page_type, page_path, entry_point: lastReported.current });
    lastReported.current = page_id;
    logFirebaseScreenView(page_id).catch(() => {});
  }, [path]);
}
