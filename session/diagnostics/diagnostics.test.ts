import AsyncStorage from '@react-native-async-storage/async-storage';

import { clearAuthCredentials, setAuthCredentials } from '../credentials';
import {
  describeHeadersForDiagnostics,
  reportAuthSessionEvent,
  reportUnauthorizedWithoutAuthHeaderOnce,
} from './diagnostics';

const mockReports: { error: Error; scope: Record<string, unknown> }[] = [];
jest.mock('@sentry/react-native', () => {
  let scope: Record<string, unknown> = {};
  return {
    withScope: (run: (scope: unknown) => void) => {
      const current: Record<string, unknown> = { tags: {}, extra: {} };
      scope = current;
      run({
        setUser: (user: unknown) => (current.user = user),
        setLevel: (level: unknown) => (current.level = level),
        setTag: (name: string, value: unknown) => ((current.tags as Record<string, unknown>)[name] = value),
        setFingerprint: (fingerprint: unknown) => (current.fingerprint = fingerprint),
        setExtra: (name: string, value: unknown) => ((current.extra as Record<string, unknown>)[name] = value),
      });
    },
    captureException: (error: Error) => mockReports.push({ error, scope }),
  };
});

const settle = () => new Promise((resolve) => setTimeout(resolve, 0));
const log = jest.spyOn(console, 'log').mockImplementation(() => {});
const token = 'x'.repeat(116) + 'tail';

beforeEach(async () => {
  mockReports.length = 0;
  clearAuthCredentials();
  await AsyncStorage.clear();
});

test('headers can be reported without their secrets', () => {
  expect(
    describeHeadersForDiagnostics({ language: 'en', 'X-Auth-Token': token, Authorization: '', deviceId: 'd-1' }),
  ).toEqual({
    language: 'en',
    'X-Auth-Token': 'present(120:tail)',
    Authorization: 'empty',
    deviceId: 'd-1',
    __headerKeys: 'Authorization,X-Auth-Token,deviceId,language',
  });
});

test('an event names the user of its moment, and never the token', async () => {
  setAuthCredentials({ token, userId: '42' });
  reportAuthSessionEvent('refresh_device_mismatch', { tokenDeviceFp: '1' }, { fingerprintExtra: ['more'] });
  clearAuthCredentials();
  await settle();
  expect(mockReports).toHaveLength(1);
  expect(mockReports[0]!.error.message).toBe('[auth-session] refresh_device_mismatch');
  expect(mockReports[0]!.scope).toMatchObject({
    user: { id: '42' },
    level: 'warning',
    tags: { authSessionEvent: 'refresh_device_mismatch' },
    fingerprint: ['auth-session', 'refresh_device_mismatch', 'more'],
    extra: { hasToken: true, tokenFp: '120:tail', tokenDeviceFp: '1' },
  });
  expect(JSON.stringify(mockReports)).not.toContain(token);
});

test('an event of a start is told of the last user', async () => {
  await AsyncStorage.setItem('velta_native_last_user_id', '42');
  reportAuthSessionEvent('cold_start_read_giveup');
  await settle();
  expect(mockReports[0]!.scope).toMatchObject({
    user: { id: '42' },
    extra: { lastKnownUserId: '42', hadStoredAuth: false, tokenFp: 'none' },
  });
});

test('some events only reach the console, one of them once', async () => {
  reportAuthSessionEvent('refresh_device_unrecorded');
  reportUnauthorizedWithoutAuthHeaderOnce({ url: '/a' });
  reportUnauthorizedWithoutAuthHeaderOnce({ url: '/b' });
  await settle();
  expect(mockReports).toEqual([]);
  expect(log.mock.calls.map(([text]) => text)).toEqual([
    '[auth-session] refresh_device_unrecorded',
    '[auth-session] unauthorized_without_auth_header',
  ]);
});
