import AsyncStorage from '@react-native-async-storage/async-storage';
import { AppState } from 'react-native';

import { useLocaleStore } from '@/i18n/localeStore';
import { useAuthStore } from '@/session/authStore';

import { useThemeStore } from './theme';
import { settleCredentials } from './useCredentialSettle';

const mockItems = new Map<string, string>();
let mockLocked = false;
jest.mock('expo-secure-store', () => ({
  getItemAsync: async (item: string) => {
    if (mockLocked) throw new Error('the key store is locked');
    return mockItems.get(item) ?? null;
  },
  setItemAsync: async (item: string, value: string) => void mockItems.set(item, value),
  deleteItemAsync: async (item: string) => void mockItems.delete(item),
}));
const mockReports: string[] = [];
jest.mock('@sentry/react-native', () => ({
  withScope: (run: (scope: unknown) => void) => run(new Proxy({}, { get: () => () => undefined })),
  captureException: (error: Error) => mockReports.push(error.message.replace('[auth-session] ', '')),
}));
jest.mock('expo-task-manager', () => ({ defineTask: () => {}, isAvailableAsync: async () => false }));
jest.mock('expo-updates', () => ({ isEnabled: false }));

const SESSION = { velta_native_token: 'token-42', velta_native_userId: '42', velta_native_region: 'HK' };
const HAD_AUTH = 'velta_native_had_auth';

let changeState: (state: 'active' | 'background') => void;
let stop: () => void;
const pass = (seconds: number) => jest.advanceTimersByTimeAsync(seconds * 1000);
const ready = () => useAuthStore.getState().hydrated;

beforeEach(async () => {
  jest.useFakeTimers();
  mockItems.clear();
  mockLocked = false;
  mockReports.length = 0;
  await AsyncStorage.clear();
  useAuthStore.setState({ hydrated: false, token: null, userId: null, region: 'CN' });
  for (const level of ['log', 'warn'] as const) jest.spyOn(console, level).mockImplementation(() => {});
  const state = AppState as { currentState: string };
  state.currentState = 'active';
  jest.spyOn(AppState, 'addEventListener').mockImplementation((_, listener) => {
    changeState = (next) => {
      state.currentState = next;
      listener(next);
    };
    return { remove: () => {} } as ReturnType<typeof AppState.addEventListener>;
  });
});
afterEach(() => stop());

const start = () => {
  stop = settleCredentials();
};
const storeSession = () => Object.entries(SESSION).forEach(([item, value]) => mockItems.set(item, value));

test('a fresh installation is signed out at once', async () => {
  start();
  await pass(0);
  expect([ready(), useAuthStore.getState().token, mockReports]).toEqual([true, null, []]);
  expect(jest.getTimerCount()).toBe(0);
});

test('a session that is readable only after ten seconds signs the person in', async () => {
  storeSession();
  mockLocked = true;
  start();
  await pass(10);
  expect(ready()).toBe(false);
  mockLocked = false;
  await pass(2);
  expect(useAuthStore.getState()).toMatchObject({ hydrated: true, token: 'token-42', userId: '42', region: 'HK' });
  expect(mockReports).toEqual([]);
});

test.each([
  ['nobody was ever signed in here', false, true, 30, ['cold_start_read_giveup'], null],
  ['the session is gone for good', true, false, 60, ['giveup_suppressed', 'giveup'], null],
  ['the storage never answers', true, true, 300, ['giveup_suppressed', 'giveup'], '1'],
])('%s', async (_, hadAuth, locked, seconds, reports, markerAfter) => {
  if (hadAuth) await AsyncStorage.setItem(HAD_AUTH, '1');
  mockLocked = locked;
  start();
  await pass(seconds - 1);
  expect(ready()).toBe(false);
  await pass(5);
  expect([ready(), useAuthStore.getState().token]).toEqual([true, null]);
  expect(mockReports.map((report) => report.replace('cold_start_read_', ''))).toEqual(
    reports.map((report) => report.replace('cold_start_read_', '')),
  );
  expect(await AsyncStorage.getItem(HAD_AUTH)).toBe(markerAfter);
});

test('time in the background does not count, and a return tries at once', async () => {
  mockLocked = true;
  start();
  await pass(10);
  changeState('background');
  await pass(600);
  expect(ready()).toBe(false);
  storeSession();
  mockLocked = false;
  changeState('active');
  await pass(0);
  expect(useAuthStore.getState().token).toBe('token-42');
});

test('an error before the first read still lets the first screen appear', async () => {
  useThemeStore.setState({ hydrated: false });
  useLocaleStore.setState({ hydrated: false });
  jest.mocked(AsyncStorage.setItem).mockRejectedValueOnce(new Error('disk full'));
  start();
  await pass(0);
  expect([ready(), useThemeStore.getState().hydrated, useLocaleStore.getState().hydrated]).toEqual([true, true, true]);
  expect(mockReports).toEqual(['cold_start_read_giveup']);
});
