import AsyncStorage from '@react-native-async-storage/async-storage';

import { obstructSecureStore, resetSecureStore, secureItems } from '@/platform/testSecureStore';

import { hasPriorLoginEvidence } from './installSession';
import {
  clearSecureAuth,
  lastSecureReadOutcome,
  loadAccountIdentity,
  loadSecureAuth,
  loadSecureAuthWithRetry,
  loadTokenDeviceId,
  loadTokenIssuedAt,
  saveAccountIdentity,
  saveSecureAuth,
} from './secureSession';
import { INSTALL_SESSION_KEY } from './storageKeys';

const SESSION = { velta_native_token: 'token-42', velta_native_userId: '42', velta_native_region: 'HK' };
const MARKERS = { velta_native_had_auth: '1', velta_native_last_user_id: '42' };
const NOBODY = { token: null, userId: null, region: 'CN', readFailed: false };

const failAt = (...operations: string[]) =>
  obstructSecureStore((operation) => {
    if (operations.includes(operation)) throw new Error('the key store is locked');
  });

beforeEach(async () => {
  resetSecureStore();
  await AsyncStorage.clear();
  jest.spyOn(console, 'warn').mockImplementation(() => {});
  jest.spyOn(console, 'log').mockImplementation(() => {});
});

describe('what a start finds', () => {
  test.each([
    ['a session', SESSION, {}, { token: 'token-42', userId: '42', region: 'HK', readFailed: false }, 'session'],
    ['nothing', {}, {}, NOBODY, 'empty'],
    ['half a session', { velta_native_token: 'token-42', velta_native_userId: ' ' }, {}, NOBODY, 'empty'],
    ['signs of a session that is gone', {}, MARKERS, { ...NOBODY, readFailed: true }, 'empty'],
  ])('%s', async (_name, items, local, result, outcome) => {
    resetSecureStore(items);
    for (const [key, value] of Object.entries(local)) await AsyncStorage.setItem(key, value);
    expect(await loadSecureAuth()).toEqual(result);
    expect(lastSecureReadOutcome()).toBe(outcome);
  });

  test('a storage that never answers: three bounded attempts', async () => {
    jest.useFakeTimers();
    obstructSecureStore(() => new Promise(() => {}));
    const load = loadSecureAuthWithRetry();
    const settled = jest.fn();
    void load.then(settled);
    await jest.advanceTimersByTimeAsync(8000 + 300 + 2000 + 800 + 1999);
    expect(settled).not.toHaveBeenCalled();
    await jest.advanceTimersByTimeAsync(1);
    expect(settled).toHaveBeenCalledWith({ ...NOBODY, readFailed: true });
    expect(lastSecureReadOutcome()).toBe('failed');
    jest.useRealTimers();
  });
});

test('a session outlives a removal of local data and belongs to the new install session', async () => {
  resetSecureStore({ ...SESSION, velta_native_auth_install_session: 'an older one' });
  expect((await loadSecureAuth()).token).toBe('token-42');
  const installSession = await AsyncStorage.getItem(INSTALL_SESSION_KEY);
  expect(installSession).toBeTruthy();
  expect(secureItems.get('velta_native_auth_install_session')).toBe(installSession);
  expect(await hasPriorLoginEvidence()).toBe(true);
});

test('local storage that cannot list its keys does not cost the session; one that holds nothing does', async () => {
  resetSecureStore({ ...SESSION, velta_native_identity: 'user@example.com' });
  jest.mocked(AsyncStorage.getAllKeys).mockRejectedValueOnce(new Error('no keys'));
  expect((await loadSecureAuth()).token).toBe('token-42');
  jest.mocked(AsyncStorage.getAllKeys).mockResolvedValueOnce([INSTALL_SESSION_KEY]);
  expect(await loadSecureAuth()).toEqual(NOBODY);
  expect([...secureItems.keys()]).toEqual(['velta_native_device_id']);
  expect(lastSecureReadOutcome()).toBe('empty');
});

test('saving keeps the device id of an earlier save, and fails when an item can not be written', async () => {
  await saveSecureAuth('42', 'token-1', 'CN', 'device-1');
  await saveSecureAuth('42', 'token-2');
  expect(await loadTokenDeviceId()).toBe('device-1');
  expect(Date.now() - (await loadTokenIssuedAt())!).toBeLessThan(60_000);
  secureItems.set('velta_native_token_issued_at', '-5');
  expect(await loadTokenIssuedAt()).toBeNull();
  failAt('write');
  await expect(saveSecureAuth('42', 'token-3')).rejects.toThrow('locked');
});

test('clearing leaves the account identity, and empties what can not be deleted', async () => {
  await saveSecureAuth('42', 'token-1', 'CN', 'device-1');
  await saveAccountIdentity('user@example.com');
  failAt('delete');
  await clearSecureAuth();
  obstructSecureStore(() => {});
  expect(await loadAccountIdentity()).toBe('user@example.com');
  expect(await loadSecureAuth()).toEqual(NOBODY);
  expect(await hasPriorLoginEvidence()).toBe(false);
});
