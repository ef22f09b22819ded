import { playAppState } from '@/platform/testAppState';

import { armSilentUpdate } from './silentUpdate';

const mockUpdates = { isEnabled: true, checkForUpdateAsync: jest.fn(async () => ({ isAvailable: false })) };
jest.mock('expo-updates', () => mockUpdates);

const MINUTE = 60_000;

test('looks for new code a little after a return, every half hour at most', async () => {
  jest.useFakeTimers();
  const change = playAppState();
  const checks = () => mockUpdates.checkForUpdateAsync.mock.calls.length;
  const visit = async (awayMs: number, stayMs = 5000) => {
    change('background');
    await jest.advanceTimersByTimeAsync(awayMs);
    change('active');
    await jest.advanceTimersByTimeAsync(stayMs);
  };

  const disarm = armSilentUpdate();
  await visit(10 * MINUTE);
  expect(checks()).toBe(0);
  await visit(30 * MINUTE, 2000);
  await visit(1000, 2999);
  expect(checks()).toBe(0);
  await jest.advanceTimersByTimeAsync(100);
  expect(checks()).toBe(1);
  await visit(5 * MINUTE);
  expect(checks()).toBe(1);
  await visit(30 * MINUTE);
  expect(checks()).toBe(2);
  disarm();
});
