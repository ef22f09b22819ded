import { useLayoutEffect, useRef } from 'react';

/** The value of the last drawing, for handlers that run later and must not see an older one. */
export function useLatest<T>(value: T) {
  const latest = useRef(value);
  useLayoutEffect(() => {
    latest.current = value;
  });
  return latest;
}
