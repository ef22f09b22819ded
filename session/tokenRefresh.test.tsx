import { AppState } from 'react-native';

import { obstructSecureStore, resetSecureStore, secureItems } from '@/platform/testSecureStore';
import request from '@/service/request';
import { muteConsole } from '@/service/testConsole';
import { readCollectedRejections } from '@/service/unauthorized';

import { useAuthStore } from './authStore';
import { getAuthCredentials } from './credentials';
import { crashReports } from './diagnostics/testCrashReports';
import { refreshAuthToken, refreshAuthTokenIfNeeded, requestTokenRefresh } from './tokenRefresh';

let beforeWrite: () => unknown;
jest.mock('expo-localization', () => ({ getLocales: () => [{ languageTag: 'zh-TW' }] }));

const DAY_MS = 86_400_000;
const state = AppState as { currentState: string };

type Reply = { status: number; text: () => Promise<string> };
const reply = (body: unknown, status = 200): Reply => ({ status, text: async () => JSON.stringify(body) });
const renewed = { code: 200, data: { token: 'token-42-2', userId: 42 } };
/** Calls other than the refresh succeed; each refresh waits for its answer. */
let refreshes: { answer: (reply: Reply) => void; headers: Record<string, string> }[];
const others: string[] = [];
const untilRefresh = async () => {
  while (refreshes.length === 0) await new Promise((resolve) => setTimeout(resolve, 0));
  return refreshes[0]!;
};

beforeEach(() => {
  resetSecureStore({
    velta_native_token_device: 'device-1',
    velta_native_token_issued_at: String(Date.now() - 31 * DAY_MS),
  });
  beforeWrite = () => {};
  obstructSecureStore((operation, item) => operation === 'write' && item === 'velta_native_token' && beforeWrite());
  refreshes = [];
  others.length = 0;
  state.currentState = 'active';
  useAuthStore.getState().bootstrap('42', 'token-42', 'HK');
  globalThis.fetch = jest.fn(
    (_url: string, { method, headers }: { method: string; headers: Record<string, string> }) => {
      if (method === 'PUT') return new Promise((answer) => refreshes.push({ answer, headers }));
      others.push(headers.Authorization ?? 'signed out');
      return Promise.resolve(reply({ code: 200 }));
    },
  ) as unknown as typeof fetch;
  muteConsole();
});

test('a burst of calls waits for one refresh and goes out with the new token', async () => {
  const results = [refreshAuthTokenIfNeeded(), refreshAuthTokenIfNeeded()];
  const { answer, headers } = await untilRefresh();
  const calls = ['a', 'b', 'c'].map((path) => request({ url: `https://api.test/${path}` }));
  results.push(refreshAuthToken());
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(others).toEqual([]);
  expect(headers).toMatchObject({ Authorization: 'Bearer token-42', deviceId: 'device-1', language: 'zh-tw' });

  answer(reply(renewed));
  expect(await Promise.all(results)).toEqual(['refreshed', 'refreshed', 'refreshed']);
  await Promise.all(calls);
  expect(refreshes).toHaveLength(1);
  expect(others).toEqual(Array(3).fill('Bearer token-42-2'));
  expect(useAuthStore.getState()).toMatchObject({ token: 'token-42-2', userId: '42' });
  expect(secureItems.get('velta_native_token')).toBe('token-42-2');
  expect(readCollectedRejections().lastRefresh?.result).toBe('refreshed');
});

test.each([
  ['young', 30 * DAY_MS - 3_600_000, 'active', 'not-needed'],
  ['from the future', -DAY_MS, 'active', 'not-needed'],
  ['old, in the background', 40 * DAY_MS, 'background', 'not-needed'],
  ['exactly 30 days old', 30 * DAY_MS, 'active', 'refreshed'],
  ['of unknown age', NaN, 'active', 'refreshed'],
])('a token %s', async (_name, age, appState, expected) => {
  secureItems.set('velta_native_token_issued_at', String(Date.now() - age));
  state.currentState = appState;
  const result = refreshAuthTokenIfNeeded();
  if (expected === 'refreshed') (await untilRefresh()).answer(reply(renewed));
  expect(await result).toBe(expected);
});

test.each([
  ['401', reply({}, 401), { status: 'unauthorized' }],
  ['401 inside', reply({ code: '401' }), { status: 'unauthorized' }],
  ['no token', reply({ code: 200, data: {} }), { status: 'unavailable' }],
  ['no JSON', { status: 200, text: async () => '<html>' }, { status: 'unavailable' }],
  [
    'a token alone',
    reply({ code: '200', data: { token: 'new' } }),
    { status: 'refreshed', token: 'new', userId: '42' },
  ],
])('the service answers with %s', async (_name, answered, expected) => {
  const result = requestTokenRefresh('token-42', '42', { deviceId: 'device-1' });
  (await untilRefresh()).answer(answered);
  expect(await result).toEqual(expected);
});

test('a token of another device is not renewed', async () => {
  secureItems.set('velta_native_token_device', 'device-0');
  expect(await refreshAuthToken()).toBe('unavailable');
  expect(refreshes).toEqual([]);
});

test.each([
  ['signed out', null, renewed, 'skipped'],
  ['signed out', null, { code: 500 }, 'unavailable'],
  ['signed in anew', 'token-7', renewed, 'skipped'],
  ['signed in anew', 'token-7', { code: 500 }, 'refreshed'],
])('%s while the refresh runs (%s, %j): %s', async (_name, token, answered, expected) => {
  const result = refreshAuthToken();
  const { answer } = await untilRefresh();
  await useAuthStore.getState().logout();
  if (token) await useAuthStore.getState().setAuth('7', token);
  answer(reply(answered));
  expect(await result).toBe(expected);
  expect(getAuthCredentials().token).toBe(token);
  expect(secureItems.get('velta_native_token') ?? null).toBe(token);
});

test('a token that comes after the sign-out is ended on the service', async () => {
  const ended: string[] = [];
  const send = globalThis.fetch as unknown as (url: string, init: { method: string; headers: object }) => unknown;
  globalThis.fetch = jest.fn((url: string, init: { method: string; headers: Record<string, string> }) => {
    if (init.method === 'DELETE') ended.push(init.headers.Authorization!);
    return send(url, init);
  }) as unknown as typeof fetch;
  const result = refreshAuthToken();
  const { answer } = await untilRefresh();
  await useAuthStore.getState().logout();
  answer(reply(renewed));
  await result;
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(ended).toEqual(['Bearer token-42-2']);
});

test('a sign-out right after the renewal leaves no token on the device', async () => {
  beforeWrite = () => new Promise<void>((resolve) => setTimeout(resolve, 20));
  const result = refreshAuthToken();
  (await untilRefresh()).answer(reply(renewed));
  while (getAuthCredentials().token !== 'token-42-2') await new Promise((resolve) => setTimeout(resolve, 0));
  await useAuthStore.getState().logout();
  await result;
  expect(secureItems.has('velta_native_token')).toBe(false);
});

test.each([
  ['once', 1, 'refreshed', []],
  ['twice', 2, 'refreshed', ['[auth-session] foreground_persist_failed']],
])('a save that fails %s', async (_name, failures, expected, reports) => {
  beforeWrite = () => {
    if (failures-- > 0) throw new Error('busy');
  };
  const result = refreshAuthToken();
  (await untilRefresh()).answer(reply(renewed));
  expect(await result).toBe(expected);
  expect(crashReports()).toEqual(reports);
});

test('a sign-out during a failing save is not undone', async () => {
  beforeWrite = () => {
    beforeWrite = () => {};
    void useAuthStore.getState().logout();
    throw new Error('busy');
  };
  const result = refreshAuthToken();
  (await untilRefresh()).answer(reply(renewed));
  expect(await result).toBe('skipped');
  expect(secureItems.has('velta_native_token')).toBe(false);
});
