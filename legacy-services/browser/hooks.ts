import { useEffect, useRef, useState } from 'react';

import { remainingMs } from '@/service/utils/isWithin';

import { readStoredValue, writeStoredValue } from './storedValue';

/** The value as it stood once it had stayed the same for the delay. */
export function useDebounce<Value>(value: Value, delayMs: number): Value {
  const [held, setHeld] = useState(() => value);
  useEffect(() => {
    const timer = setTimeout(() => setHeld(() => value), delayMs);
    return () => clearTimeout(timer);
  }, [value, delayMs]);
  return held;
}

/** The value, taken over at most once in each interval. */
export function useThrottle<Value>(value: Value, intervalMs: number): Value {
  const [held, setHeld] = useState(() => value);
  const takenAt = useRef(0);
  useEffect(() => {
    const take = () => {
      takenAt.current = Date.now();
      setHeld(() => value);
    };
    const rest = remainingMs(takenAt.current, intervalMs);
    if (rest === 0) return take();
    const timer = setTimeout(take, rest);
    return () => clearTimeout(timer);
  }, [value, intervalMs]);
  return held;
}

/** A value that the browser keeps: it is read once, and written whenever it is set. */
export function useLocalStorage<Value>(key: string, initial: Value) {
  const [held, setHeld] = useState(() => readStoredValue(key, initial));
  function setValue(next: Value | ((held: Value) => Value)) {
    try {
      const value = typeof next === 'function' ? (next as (held: Value) => Value)(held) : next;
      setHeld(value);
      writeStoredValue(key, value);
    } catch (error) {
      console.error(`Could not set "${key}":`, error);
    }
  }
  return [held, setValue] as const;
}

const NARROW_BELOW = 768;

/** Whether the window is narrower than the breakpoint that was given first; false until it has been measured. */
export function useIsMobile(breakpoint = NARROW_BELOW): boolean {
  const [limit] = useState(breakpoint);
  const [isNarrow, setNarrow] = useState(false);
  useEffect(() => {
    const measure = () => setNarrow(window.innerWidth < limit);
    const query = window.matchMedia(`(max-width: ${limit - 1}px)`);
    query.addEventListener('change', measure);
    measure();
    return () => query.removeEventListener('change', measure);
  }, [limit]);
  return isNarrow;
}
