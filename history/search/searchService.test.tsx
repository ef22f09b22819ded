import { inspect } from 'node:util';

import { captureException } from '@sentry/react-native';
import { AppState } from 'react-native';

import { recordReports } from '@/analytics/testClient';
import { playService } from '@/service/testService';
import { useToastStore } from '@/service/toast/globalToast';
import { useAuthStore } from '@/session/authStore';
import { handleUnauthorizedResponse } from '@/session/signOut';

import { searchFailureText, searchVeltaModules } from './searchService';

jest.mock('expo-router', () => ({ router: { canDismiss: () => false, replace: () => {} } }));

const reply = (status: number, body: string) => ({ status, text: async () => body });

test.each<[string, (url: string) => unknown, string]>([
  ['no reply', (url) => Promise.reject(new Error(`fetch failed: ${url}`)), 'Network error. Please try again.'],
  ["a gateway's page", (url) => reply(502, `<html><body>No route to ${url}</body></html>`), 'Request failed'],
  ['a refusal', (path) => reply(500, JSON.stringify({ message: 'Index is down', path })), 'Index is down'],
  ['an ended session', (url) => reply(401, `Refused: ${url}`), 'Your session has ended'],
])('after %s the words of a search are in no report and no log line', async (_name, answer, toast) => {
  (AppState as { currentState: string }).currentState = 'active';
  const log = (['log', 'info', 'warn', 'error'] as const).map((level) =>
    jest.spyOn(console, level).mockImplementation(),
  );
  const { events } = recordReports();
  useAuthStore.getState().bootstrap('42', 'token-42', 'CN');
  globalThis.fetch = (async (url: string) => answer(url)) as typeof fetch;

  await expect(searchVeltaModules('my divorce settlement')).rejects.toThrow();
  if (toast.includes('session')) await handleUnauthorizedResponse();
  const told = inspect([events, jest.mocked(captureException).mock.calls, log.map(({ mock }) => mock.calls)], {
    depth: null,
  });
  expect(told).toContain('/bot/search/api/modules/velta?q=');
  expect(told).not.toContain('divorce');
  expect(useToastStore.getState().toast?.message).toContain(toast);
});

test.each([
  ['no reply', new TypeError('Network request failed'), 'Network error. Please try again.'],
  ['half a reply', { status: 200, text: () => Promise.reject(new TypeError('network error')) }, 'Network error'],
  ['a reply without a shape', reply(200, 'null'), '搜索失败'],
  ["a gateway's page in a record", reply(200, '{"code":502,"message":"<html>502</html>"}'), '搜索失败'],
])('%s is explained in words for the person', async (_name, answer, message) => {
  jest.spyOn(console, 'error').mockImplementation();
  globalThis.fetch = (async () => {
    if (answer instanceof Error) throw answer;
    return answer;
  }) as unknown as typeof fetch;
  const failure: unknown = await searchVeltaModules('gold').catch((error: unknown) => error);
  expect(searchFailureText(failure)).toContain(message);
});

test('a hit keeps what can be read of it', async () => {
  playService(() => ({ code: 200, data: [null, { id: 7, title: { a: 1 }, description: 'Gold' }] }));
  expect((await searchVeltaModules('gold')).items).toEqual([{ id: '7', description: 'Gold' }]);
});
