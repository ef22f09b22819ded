import { act } from '@testing-library/react-native';
import { router, Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';

import { playAppState } from '@/platform/testAppState';
import { useAuthStore } from '@/session/authStore';
import { resetSessionOnLogout } from '@/session/logoutSteps';

import { refreshHomeSourceIfDue, resetHomeAutoRefreshState } from './autoRefresh';
import { useHomeAutoRefresh } from './useHomeAutoRefresh';

beforeEach(resetHomeAutoRefreshState);

test('a source refreshes at each focus, and at a return to the app only while its screen shows', async () => {
  const setAppState = playAppState();
  const leaveAndReturn = () => act(async () => (['background', 'active'] as const).forEach(setAppState));
  const refresh = jest.fn();
  function Source() {
    useHomeAutoRefresh(refresh, 'cards', { refreshOnFocus: true });
    return null;
  }
  useAuthStore.setState({ userId: '42' });
  renderRouter({ _layout: () => <Stack />, index: Source, favorites: () => null });
  await act(async () => {});
  await leaveAndReturn();
  expect(refresh).toHaveBeenCalledTimes(2);

  await act(async () => router.push('/favorites'));
  await leaveAndReturn();
  expect(refresh).toHaveBeenCalledTimes(2);
  await act(async () => router.back());
  expect(refresh).toHaveBeenCalledTimes(3);
});

test('otherwise it waits until it is stale or its language has changed; a sign-out forgets a running refresh', () => {
  jest.useFakeTimers();
  const refresh = jest.fn(() => new Promise(() => {}));
  const check = { refresh, sourceId: 'cards', userId: '42', locale: 'en', staleTimeMs: 1000 } as const;
  refreshHomeSourceIfDue(check);
  expect(refresh).not.toHaveBeenCalled();
  jest.advanceTimersByTime(1000);
  refreshHomeSourceIfDue(check);
  refreshHomeSourceIfDue(check);
  expect(refresh).toHaveBeenCalledTimes(1);

  resetSessionOnLogout('42');
  refreshHomeSourceIfDue(check);
  refreshHomeSourceIfDue({ ...check, locale: 'zh-Hans' });
  expect(refresh).toHaveBeenCalledTimes(2);
});
