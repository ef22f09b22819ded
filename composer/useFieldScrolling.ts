import { useEffect, useRef, useState } from 'react';

import { fillsAllRows } from './promptRules';

/** Whether the field scrolls inside: from the row on at which it has stopped growing, until it is cleared. */
export function useFieldScrolling(hasText: boolean, mostRows: number) {
  const [scrolls, setScrolls] = useState(false);
  const change = useRef({ wanted: false, frame: 0 });
  if (scrolls && !hasText) setScrolls(false);

  useEffect(() => {
    const { current } = change;
    if (!hasText) {
      cancelAnimationFrame(current.frame);
      current.wanted = false;
    }
  }, [hasText]);
  useEffect(() => {
    const { current } = change;
    return () => cancelAnimationFrame(current.frame);
  }, []);

  function reportHeight(height: number) {
    const { current } = change;
    const wanted = fillsAllRows(height, mostRows);
    if (current.wanted === wanted) return;
    cancelAnimationFrame(current.frame);
    current.wanted = wanted;
    current.frame = requestAnimationFrame(() => setScrolls(wanted));
  }
  return { scrolls, reportHeight };
}
