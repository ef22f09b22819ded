import AsyncStorage from '@react-native-async-storage/async-storage';

import { useQuintaraBindStore } from '@/quintara-link/bindStore';

import { useAuthStore } from './authStore';
import { getAuthCredentials } from './credentials';
import { LOGOUT_STEPS, registerLogoutStep } from './logoutSteps';
import { useUserProfileStore } from './profileStore';

const mockItems = new Map<string, string>();
let mockWriteFails = false;
jest.mock('expo-secure-store', () => ({
  getItemAsync: async (item: string) => mockItems.get(item) ?? null,
  setItemAsync: async (item: string, value: string) => {
    if (mockWriteFails) throw new Error('the key store is full');
    mockItems.set(item, value);
  },
  deleteItemAsync: async (item: string) => void mockItems.delete(item),
}));
jest.mock('@react-native-async-storage/async-storage', () =>
  require('@react-native-async-storage/async-storage/jest/async-storage-mock'),
);
jest.mock('expo-localization', () => ({ getLocales: () => [{ languageTag: 'en-US' }] }));
jest.mock('expo-task-manager', () => ({ defineTask: () => {}, isTaskRegisteredAsync: async () => false }));
jest.mock('react-native', () => ({ NativeModules: {}, TurboModuleRegistry: { get: () => null } }));

const auth = () => useAuthStore.getState();
const profileCache = (userId: string) => AsyncStorage.getItem(`@velta_native/user_profile:${userId}`);
const settle = () => new Promise((resolve) => setTimeout(resolve, 0));

const service = jest.fn(async (url: string) => {
  const { userId } = getAuthCredentials();
  const data = url.endsWith('/identities') ? { email: 'user@example.com' } : { userId, nickname: `User ${userId}` };
  return { status: 200, text: async () => JSON.stringify({ code: 200, data }) };
});

beforeEach(() => {
  mockItems.clear();
  mockItems.set('velta_native_device_id', 'device-1');
  mockWriteFails = false;
  globalThis.fetch = service as unknown as typeof fetch;
  for (const level of ['log', 'warn', 'info'] as const) jest.spyOn(console, level).mockImplementation(() => {});
});

test('a sign-in replaces the old user everywhere, and requests of subscribers carry the new token', async () => {
  await auth().setAuth('7', 'token-7');
  await settle();
  expect(await profileCache('7')).toContain('User 7');
  useQuintaraBindStore.setState({ status: 'bound', displayName: 'Seven' });

  const seen: unknown[] = [];
  const unsubscribe = useAuthStore.subscribe(({ token }) => seen.push([token, getAuthCredentials().token]));
  await auth().setAuth('42', 'token-42', 'HK', 'user@example.com');
  unsubscribe();
  expect(seen[0]).toEqual(['token-42', 'token-42']);
  expect(useQuintaraBindStore.getState()).toMatchObject({ status: 'unbound', displayName: undefined });
  await settle();
  expect(await profileCache('7')).toBeNull();
  expect(auth()).toMatchObject({ userId: '42', region: 'HK', user: { nickname: 'User 42' } });
  expect(Object.fromEntries(mockItems)).toMatchObject({
    velta_native_token: 'token-42',
    velta_native_region: 'HK',
    velta_native_token_device: 'device-1',
    velta_native_identity: 'user@example.com',
  });
});

test('a session that can not be stored fails the sign-in, and still counts until the app ends', async () => {
  mockWriteFails = true;
  await expect(auth().setAuth('42', 'token-42')).rejects.toThrow('the key store is full');
  expect(getAuthCredentials()).toEqual({ userId: '42', token: 'token-42' });
});

test('a profile of somebody else is not shown', async () => {
  await auth().setAuth('42', 'token-42');
  await settle();
  for (const store of [auth(), useUserProfileStore.getState()]) {
    store.setProfile({ userId: '7', nickname: 'Late', avatar: '' });
    expect(auth().user?.nickname).toBe('User 42');
    expect(useUserProfileStore.getState().profile?.nickname).toBe('User 42');
    store.setProfile({ userId: '42', nickname: 'New', avatar: '' });
    expect(useUserProfileStore.getState().profile?.nickname).toBe('New');
    await useUserProfileStore.getState().refresh();
  }
});

describe('sign-out', () => {
  const order = [
    'notificationEvents',
    'notificationCursor',
    'chatSessions',
    'homeRefresh',
    'historyCache',
    'oauthPending',
    'codeCooldown',
    'quintaraLink',
    'quintaraReturnTarget',
    'consentRequest',
    'consentStatus',
    'proSettings',
    'chatGray',
    'attachmentDrafts',
  ];
  const steps: [string, string | null][] = [];

  beforeEach(() => {
    steps.length = 0;
    for (const step of LOGOUT_STEPS) registerLogoutStep(step, (userId) => void steps.push([step, userId]));
  });

  test('the session ends first, then each reset runs in its order, in one go', async () => {
    await auth().setAuth('42', 'token-42', 'HK', 'user@example.com');
    await settle();
    const atFirstStep: unknown[] = [];
    registerLogoutStep('notificationEvents', (userId) => {
      steps.push(['notificationEvents', userId]);
      atFirstStep.push(auth().token, getAuthCredentials().token, useUserProfileStore.getState().profile);
      throw new Error('the others go on');
    });
    const seen: unknown[] = [];
    const unsubscribe = useAuthStore.subscribe(({ token }) => seen.push([token, getAuthCredentials().token]));
    const done = auth().logout();
    unsubscribe();
    expect(steps).toEqual(order.map((step) => [step, '42']));
    expect(seen[0]).toEqual([null, 'token-42']);
    expect(atFirstStep).toEqual([null, null, null]);
    await done;
    expect([...mockItems.keys()]).toEqual(['velta_native_device_id']);
    expect(await profileCache('42')).toBeNull();
    expect(auth()).toMatchObject({ user: null, userId: null, accountIdentity: null, region: 'HK' });
  });

  test('the last account stays when it is asked for', async () => {
    await auth().setAuth('42', 'token-42', 'CN', 'user@example.com');
    await auth().logout({ keepAccountHint: true });
    expect(auth().accountIdentity).toBe('user@example.com');
    expect([...mockItems.keys()]).toEqual(['velta_native_device_id', 'velta_native_identity']);
  });

  test('with nobody signed in, only the cursor has no reset', async () => {
    await auth().logout();
    expect(steps).toEqual(order.filter((step) => step !== 'notificationCursor').map((step) => [step, null]));
  });
});
