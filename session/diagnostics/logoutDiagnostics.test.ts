import { secureItems } from '@/platform/testSecureStore';
import { noteRefreshOutcome, noteUnauthorizedRejection } from '@/service/unauthorized';

import { classifyLogout, collectLogoutDiagnostics } from './logoutDiagnostics';

const now = 1_800_000_000_000;
const signs = {
  tokenDevice: 'a',
  currentDevice: 'a',
  tokenAgeDays: 10,
  serverMessage: null,
  lastRefresh: null,
  now,
};

test.each([
  ['device-drift', { currentDevice: 'b', tokenAgeDays: 100 }],
  ['after-refresh', { lastRefresh: { result: 'refreshed' as const, at: now - 30_000 }, tokenAgeDays: 100 }],
  ['token-expired', { lastRefresh: { result: 'refreshed' as const, at: now - 60_000 }, tokenAgeDays: 90 }],
  ['other-device', { serverMessage: 'Device NOT in whitelist' }],
  ['unknown', { serverMessage: 'not in whitelist', currentDevice: null }],
  ['unknown', {}],
])('a sign-out of the kind %s', (kind, change) => {
  expect(classifyLogout({ ...signs, ...change })).toBe(kind);
});

test('the record tells the first refused calls, without the person they were about', async () => {
  secureItems.set('velta_native_token_issued_at', String(Date.now() - 89.96 * 86_400_000));
  secureItems.set('velta_native_token_device', 'device-1234');
  for (let call = 1; call <= 7; call += 1) {
    noteUnauthorizedRejection({
      method: 'GET',
      url: `/risk/${call}?type=2&identity=user%40example.com`,
      serverMessage: call === 2 ? 'blacklist' : '',
      errorCode: 401,
    });
  }
  noteRefreshOutcome('unavailable');
  const record = await collectLogoutDiagnostics();
  expect(record).toMatchObject({
    logoutKind: 'token-expired',
    tokenAgeDays: 90,
    tokenDeviceFp: '11:1234',
    currentDeviceFp: 'none',
    deviceIdMatches: false,
    rejectedRequestCount: 7,
    serverMessage: 'blacklist',
    errorCode: 401,
    lastRefreshResult: 'unavailable',
  });
  expect(record.rejectedSample).toHaveLength(5);
  expect(record.rejectedSample[4]).toBe('GET /risk/5?type=&identity=');
});
