/*
 * Runs openQuintaraAuthSession against a played link service and a mocked router, then checks the
 * result, the address that was opened and the reports that left.
 */
import { recordReports } from '@/analytics/testClient';
import { useChatMsgStore } from '@/chat/engine/chatStores';
import { muteConsole } from '@/service/testConsole';

import { openQuintaraAuthSession } from './authSession';
import { useQuintaraBindStore } from './bindStore';
import { hasQuintaraOAuthWebViewSession, resolveQuintaraOAuthWebViewSession } from './oauthWebViewSession';
import { playLinkService, reply, settle, startWithLink } from './testLink';

const router = { push: jest.fn() };
const open = () => openQuintaraAuthSession('zh-Hant', { source: 'chat' }, router);

muteConsole();
beforeEach(() => {
  router.push.mockReset();
  startWithLink();
  playLinkService({ status: reply({ auth_request_token: 'a+b/c%' }) });
});

test('a second attempt is refused and counted, while the first goes on', async () => {
  startWithLink({ paperEnabled: true });
  const { events } = recordReports();
  // Refused before anything is reported, so it uses up no attempt number: the next call still has
  // attempt_index 1.
  expect(await openQuintaraAuthSession('en', { source: 'account' })).toMatchObject({ message: 'ROUTER_REQUIRED' });
  // Not awaited, since it ends only when the web view session is resolved below; the next call
  // therefore meets a running session.
  const first = open();
  expect(await open()).toEqual({ type: 'error', message: 'QUINTARA_AUTH_SESSION_IN_PROGRESS' });
  // Lets the token request finish; only then has the page been pushed and does a session wait for
  // its result.
  await settle();
  // One decoding undoes the encoding of the route parameter. The token still reads a%2Bb%2Fc%25
  // afterwards, which shows that 'a+b/c%' was also encoded within the address.
  expect(decodeURIComponent(router.push.mock.calls[0][0].params.url)).toMatch(
    /\/zh-Hant\/oauth\/velta\?auth_request_token=a%2Bb%2Fc%25&bind_flow_id=bf_\w+&account_type=live$/,
  );
  resolveQuintaraOAuthWebViewSession({ type: 'success' });
  expect(await first).toEqual({ type: 'success' });
  await settle();
  expect(events).toMatchObject([
    ['velta_quintara_bind_start', { status: 'started', attempt_index: 1, entry_point: 'chat_card' }],
    ['velta_quintara_bind_start', { status: 'blocked_in_progress', attempt_index: 2 }],
    ['qv_bind_token_result', { status: 'success' }],
    ['velta_quintara_bind_success', { entry: 'chat' }],
    ['qv_bind_result', { status: 'success' }],
  ]);
});

test('without a token no page opens', async () => {
  const { events } = recordReports();
  playLinkService({ status: { code: 1600001, message: 'Not yet' } });
  expect(await open()).toEqual({ type: 'error', message: 'Not yet' });
  expect(router.push).not.toHaveBeenCalled();
  await settle();
  // Skips the report of the start, which leaves before the token is asked for.
  expect(events.slice(1)).toMatchObject([
    ['qv_bind_token_result', { status: 'fail', fail_code: '1600001' }],
    ['velta_quintara_bind_fail', { fail_reason: 'Not yet' }],
    ['qv_bind_result', { status: 'fail' }],
  ]);
});

test.each([
  ['signed out', () => useQuintaraBindStore.getState().reset()],
  ['opened another chat', () => useChatMsgStore.getState().setActiveRouteChatId('c2')],
])('the token of somebody who has %s opens no page', async (_case, leave) => {
  const session = open();
  // Happens while the token request is still under way, so the check after the request has to
  // notice it.
  leave();
  expect(await session).toMatchObject({ type: 'cancelled' });
  expect(router.push).not.toHaveBeenCalled();
});

test('a page that cannot be opened leaves no session waiting', async () => {
  router.push.mockImplementation(() => {
    throw new Error('no navigator');
  });
  // The second call fails with the same message and not as already in progress, so the first one
  // has released the running flag.
  expect([await open(), await open()]).toEqual(Array(2).fill({ type: 'error', message: 'no navigator' }));
  expect(hasQuintaraOAuthWebViewSession()).toBe(false);
});
