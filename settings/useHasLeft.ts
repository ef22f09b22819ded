import { useFocusEffect } from 'expo-router';
import { useCallback, useRef } from 'react';

/** For work that ends later: tells whether the screen has been closed or covered by then. */
export function useHasLeft() {
  const left = useRef(false);
  useFocusEffect(
    useCallback(() => {
      left.current = false;
      return () => {
        left.current = true;
      };
    }, []),
  );
  return () => left.current;
}
