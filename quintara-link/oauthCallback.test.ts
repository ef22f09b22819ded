import AsyncStorage from '@react-native-async-storage/async-storage';

import { resetSessionOnLogout } from '@/session/logoutSteps';

import { processQuintaraOAuthCallbackUrl } from './oauthCallback';
import { consumePendingQuintaraAuthReturnToAsync, setPendingQuintaraAuthReturnTo } from './returnTarget';
import { playLinkService } from './testLink';

const router = { replace: jest.fn() };
const handle = (query: string, options?: { navigate: boolean }) =>
  processQuintaraOAuthCallbackUrl(`velta://oauth/quintara/callback?${query}`, router, options);

let now = 0;
let calls: string[];
beforeEach(() => {
  now += 60_000;
  jest.spyOn(Date, 'now').mockImplementation(() => now);
  router.replace.mockClear();
  calls = playLinkService({});
});

test('copies of a callback are dropped for one and a half seconds', async () => {
  const success = 'status=success&code=a';
  const results = await Promise.all([handle(success), handle(success)]);
  now += 1499;
  results.push(await handle(success));
  now += 1;
  results.push(await handle(success), await handle('status=success&code=b'));
  results.push(await handle('status=error&reason=a'), await handle('status=error&reason=b'));
  expect(results.map(({ deduped }) => deduped)).toEqual([false, true, true, false, false, false, true]);
  expect(calls).toHaveLength(3);
});

test.each([
  ['{"source":"chat","chatId":"c1"}', '/(tabs)/chat/c1'],
  ['{"source":"chat","chatId":7}', '/(tabs)/home'],
  ['broken', '/(settings)/account'],
])('after a cold start the stored target %s leads to %s', async (stored, href) => {
  await AsyncStorage.setItem('quintara_auth_return_to', stored);
  expect(await handle('status=error')).toEqual({ ok: true, deduped: false, navigated: true, status: 'error' });
  expect(router.replace.mock.calls).toEqual([[href]]);
  expect(await AsyncStorage.getItem('quintara_auth_return_to')).toBeNull();
});

test('a callback that has started the app before is not handled again, unless a link has begun since', async () => {
  await handle('status=success&code=old');
  for (const [target, deduped] of [
    [null, true],
    ['{"source":"account"}', false],
  ] as const) {
    await (target && AsyncStorage.setItem('quintara_auth_return_to', target));
    let result: unknown;
    await jest.isolateModulesAsync(async () => {
      const nextProcess = require('./oauthCallback') as typeof import('./oauthCallback');
      const url = 'velta://oauth/quintara/callback?status=success&code=old';
      result = await nextProcess.processQuintaraOAuthCallbackUrl(url, router, { navigate: false });
    });
    expect(result).toMatchObject({ deduped });
  }
});

test.each([
  ['a success without navigation', () => handle('status=success', { navigate: false }), 'chat'],
  ['a cancel', () => handle('status=cancelled'), 'account'],
  ['a sign-out', () => resetSessionOnLogout('42'), 'account'],
])('%s goes nowhere, and leaves the right target', async (_name, happen, source) => {
  setPendingQuintaraAuthReturnTo({ source: 'chat' });
  await happen();
  expect(router.replace).not.toHaveBeenCalled();
  expect(await consumePendingQuintaraAuthReturnToAsync()).toEqual({ source });
});
