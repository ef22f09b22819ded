import { registerNotificationHistoryRefresh, requestNotificationHistoryRefresh } from './historyRefresh';

test('a burst of requests ends in one refresh by whoever registered last', async () => {
  jest.useFakeTimers();
  jest.spyOn(console, 'warn').mockImplementation();
  const refreshed: string[] = [];
  const takeBackFirst = registerNotificationHistoryRefresh(() => refreshed.push('first'));
  const takeBackSecond = registerNotificationHistoryRefresh(() => {
    refreshed.push('second');
    throw new Error('no network');
  });
  takeBackFirst();

  requestNotificationHistoryRefresh();
  await jest.advanceTimersByTimeAsync(799);
  requestNotificationHistoryRefresh();
  await jest.advanceTimersByTimeAsync(799);
  expect(refreshed).toEqual([]);
  await jest.advanceTimersByTimeAsync(1);
  expect(refreshed).toEqual(['second']);

  takeBackSecond();
  requestNotificationHistoryRefresh();
  await jest.advanceTimersByTimeAsync(800);
  expect(refreshed).toEqual(['second']);
});
