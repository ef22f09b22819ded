import { act, screen } from '@testing-library/react-native';
import { renderRouter } from 'expo-router/testing-library';
import { SWRConfig } from 'swr';

import { playService } from '@/service/testService';
import { ToastProvider } from '@/service/toast/ToastProvider';
import { useAuthStore } from '@/session/authStore';
import { setAuthCredentials } from '@/session/credentials';

import { type HomeRefresher, resetHomeAutoRefreshState } from '../autoRefresh';
import { HomeDailyCards } from './HomeDailyCards';

const NETWORK_ERROR = 'Network error. Please try again.';
const EMPTY = 'No daily portfolio brief';

function showBrief() {
  let answer: (reply: unknown) => void = () => {};
  let refresher: HomeRefresher | null = null;
  const settle = () => act(() => jest.advanceTimersByTimeAsync(50));
  playService(() => new Promise((resolve) => (answer = resolve)));
  const Brief = () => (
    <SWRConfig value={{ provider: () => new Map(), shouldRetryOnError: false }}>
      <ToastProvider>
        <HomeDailyCards onAskVelta={() => {}} onRegisterRefresh={(next) => (refresher = next)} />
      </ToastProvider>
    </SWRConfig>
  );
  renderRouter({ index: Brief });
  return {
    async pull() {
      act(() => void refresher?.());
      await settle();
    },
    async reply(body: unknown) {
      await settle();
      answer(body);
      await settle();
    },
  };
}

const isLoading = () => screen.queryByTestId('daily-skeleton', { includeHiddenElements: true }) !== null;

beforeEach(() => {
  jest.spyOn(console, 'warn').mockImplementation(() => {});
  resetHomeAutoRefreshState();
  setAuthCredentials({ userId: '42', token: 'token' });
  useAuthStore.setState({ userId: '42' });
});

test('a failure is told only without cards; without any, each request shows as loading until one has failed', async () => {
  const { pull, reply } = showBrief();
  await reply({ code: 200, data: [{ title: 'Gold' }, { title: 'Oil' }] });
  await pull();
  await reply({ code: 500 });
  expect(screen.getByText('1 / 2')).toBeTruthy();
  expect(screen.queryByText(NETWORK_ERROR)).toBeNull();

  await pull();
  await reply({ code: 0, data: [] });
  expect(screen.getByText(EMPTY)).toBeTruthy();
  await pull();
  expect(isLoading()).toBe(true);

  await reply({ code: 500 });
  expect(screen.getByText(NETWORK_ERROR)).toBeTruthy();
  await pull();
  expect(isLoading()).toBe(false);
});
