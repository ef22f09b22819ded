/*
 * Tests the timing hooks on a fake clock and the width hook on a stubbed media query.
 */
import { act, renderHook } from '@testing-library/react-native';

import { useDebounce, useIsMobile, useThrottle } from './hooks';

beforeEach(() => jest.useFakeTimers());
/**
 * Moves the timers and `Date` together, inside `act` so that the state they set is rendered.
 */
const pass = (ms: number) => act(() => void jest.advanceTimersByTime(ms));

test('a debounced value waits for quiet, a throttled one for the end of its interval', () => {
  const { result, rerender } = renderHook((value: string) => [useDebounce(value, 500), useThrottle(value, 1000)], {
    initialProps: 'a',
  });
  pass(5000);
  rerender('b');
  // The throttle takes "b" at once, as its interval is long over; the debounce has only begun to
  // wait.
  expect(result.current).toEqual(['a', 'b']);
  pass(200);
  rerender('c');
  pass(499);
  expect(result.current).toEqual(['a', 'b']);
  pass(1);
  expect(result.current).toEqual(['c', 'b']);
  pass(300);
  // 200 + 499 + 1 + 300 ms make up the full 1000 since "b" was taken.
  expect(result.current).toEqual(['c', 'c']);
  // The clock goes back an hour, yet "d" must arrive within one interval, not an hour later.
  jest.setSystemTime(Date.now() - 3_600_000);
  rerender('d');
  pass(1000);
  expect(result.current).toEqual(['d', 'd']);
});

test('a window is narrow below 768 pixels', () => {
  const query = { addEventListener: jest.fn(), removeEventListener: jest.fn() };
  Object.assign(window, { innerWidth: 767, matchMedia: () => query });
  const { result } = renderHook(() => useIsMobile());
  expect(result.current).toBe(true);
  Object.assign(window, { innerWidth: 768 });
  // The stub fires no events, so the listener that the hook registered is called by hand.
  act(query.addEventListener.mock.calls[0][1]);
  expect(result.current).toBe(false);
});
