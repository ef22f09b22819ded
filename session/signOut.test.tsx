import { AppState } from 'react-native';

import type { AnalyticsClient } from '@/analytics/collectorClient';
import { setAnalyticsClient } from '@/analytics/sensorsClient';
import { useToastStore } from '@/service/toast/globalToast';
import { noteUnauthorizedRejection, readCollectedRejections } from '@/service/unauthorized';

import { useAuthStore } from './authStore';
import { handleUnauthorizedResponse, performUserLogout, useAuthOauthPendingStore } from './signOut';

const mockItems = new Map<string, string>();
let mockBeforeRead: () => Promise<void>;
jest.mock('expo-secure-store', () => ({
  getItemAsync: (item: string) => mockBeforeRead().then(() => mockItems.get(item) ?? null),
  setItemAsync: async (item: string, value: string) => void mockItems.set(item, value),
  deleteItemAsync: async (item: string) => void mockItems.delete(item),
}));
const mockReports: string[] = [];
jest.mock('@sentry/react-native', () => ({
  withScope: (run: (scope: unknown) => void) => run(new Proxy({}, { get: () => () => undefined })),
  captureException: (error: Error) => mockReports.push(error.message),
}));
const mockRoute: string[] = [];
jest.mock('expo-router', () => ({
  router: {
    canDismiss: () => true,
    dismissAll: () => mockRoute.push('dismissed'),
    replace: (href: string) => mockRoute.push(href),
  },
}));
jest.mock('expo-task-manager', () => ({ defineTask: () => {}, isTaskRegisteredAsync: async () => false }));

const SESSION_ENDED = 'Your session has ended. You may have signed in on another device. Please log in again.';
const state = AppState as { currentState: string };
const toast = () => useToastStore.getState().toast?.message;
const events: string[] = [];
const calls: string[] = [];

beforeEach(async () => {
  mockItems.clear();
  mockBeforeRead = async () => {};
  for (const list of [mockReports, mockRoute, events, calls]) list.length = 0;
  state.currentState = 'active';
  useToastStore.setState({ toast: null });
  for (const level of ['log', 'warn', 'info'] as const) jest.spyOn(console, level).mockImplementation(() => {});
  setAnalyticsClient({
    track: (event) => events.push(event),
    login: () => {},
    logout: () => {},
    flush: async () => {},
  } as Partial<AnalyticsClient> as AnalyticsClient);
  globalThis.fetch = jest.fn(async (url: string, { method }: { method: string }) => {
    calls.push(`${method} ${new URL(url).pathname}`);
    return { status: 401, text: async () => '{"code":401}' };
  }) as unknown as typeof fetch;
  await useAuthStore.getState().setAuth('42', 'token-42', 'CN', 'user@example.com');
});

test('a session that ended elsewhere: one toast, one redirect, and the account is offered again', async () => {
  noteUnauthorizedRejection({ url: '/a', method: 'GET', serverMessage: '', errorCode: 401 });
  useAuthOauthPendingStore.getState().setPending({ thirdToken: 'google-token' } as never);
  await Promise.all([handleUnauthorizedResponse(), handleUnauthorizedResponse()]);
  expect(toast()).toBe(SESSION_ENDED);
  expect(mockRoute).toEqual(['dismissed', '/(auth)']);
  expect(events).toEqual(['velta_native_auth_logout']);
  expect(mockReports).toEqual(['[auth-session] unauthorized_logout']);
  expect(readCollectedRejections().rejections).toEqual([]);
  expect(useAuthStore.getState()).toMatchObject({
    token: null,
    signingOut: false,
    accountIdentity: 'user@example.com',
  });
  expect(useAuthOauthPendingStore.getState().pending).toBeNull();
  expect([...mockItems.keys()]).toContain('velta_native_identity');
});

test('an ending that every session meets is no crash report', async () => {
  mockItems.set('velta_native_token_issued_at', String(Date.now() - 100 * 86_400_000));
  await handleUnauthorizedResponse();
  expect(events).toEqual(['velta_native_auth_logout']);
  expect(mockReports).toEqual([]);
});

test('in the background nobody is signed out', async () => {
  state.currentState = 'background';
  await handleUnauthorizedResponse();
  expect(useAuthStore.getState().token).toBe('token-42');
  expect(mockRoute).toEqual([]);
});

test('a slow diagnosis does not sign out the next user', async () => {
  let wake!: () => void;
  const awake = new Promise<void>((resolve) => (wake = resolve));
  mockBeforeRead = () => awake;
  const handled = handleUnauthorizedResponse();
  mockBeforeRead = async () => {};
  await useAuthStore.getState().setAuth('7', 'token-7');
  wake();
  await handled;
  expect(useAuthStore.getState().token).toBe('token-7');
  expect(mockRoute).toEqual([]);
});

test('the sign-out that a person asks for ends the session on the service and forgets the account', async () => {
  calls.length = 0;
  await performUserLogout();
  expect(calls).toEqual(['DELETE /account/api/token']);
  expect(toast()).toBeUndefined();
  expect(mockRoute).toEqual(['dismissed', '/(auth)']);
  expect(useAuthStore.getState().accountIdentity).toBeNull();
  expect([...mockItems.keys()].filter((item) => item !== 'velta_native_device_id')).toEqual([]);
  await performUserLogout();
  expect(calls).toHaveLength(1);
  expect(mockRoute).toHaveLength(4);
});
