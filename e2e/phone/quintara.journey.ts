import { expect, test } from './fixtures';
import type { Phone } from './Phone';

const webViews = (phone: Phone) => phone.shown('RNCWebView').filter(({ props }) => props.newSource?.uri);
const webView = (phone: Phone) => phone.until('a web page', () => webViews(phone)[0]);
const pageIsGone = (phone: Phone) => phone.until('the page to go', () => webViews(phone).length === 0);

test('a person links an account, switches to paper and makes a deposit', async ({ startPhone, service }) => {
  const pieces = ['[Enable trading](quintara://auth)\n\nThen:\n\n[Add money](quintara://deposit)'];
  await service.next({ match: 'POST /bot/api/chats*', pieces });
  const phone = startPhone();
  await phone.type('chat-input', 'Let me trade');
  await phone.press('Send');
  await phone.see('Like');

  await phone.press('Enable');
  await webView(phone);
  await phone.back();
  await pageIsGone(phone);

  // The callback comes from the system, as when the page has handed over to another app.
  await phone.press('Enable');
  const { search, searchParams } = new URL((await webView(phone)).props.newSource.uri);
  expect(searchParams.get('auth_request_token')).toBe('a+b/c%==');
  await fetch(`${service.url}/_local/quintara-allow${search}`, { method: 'POST' });
  phone.openLink('velta://oauth/quintara/callback?status=success&code=c1');
  await phone.see('Quintara authorization successful');
  await pageIsGone(phone);

  await phone.press('Switch to paper');
  await phone.press('Switch account');
  await phone.see('Switch to live');

  await phone.press('Deposit');
  const deposit = await webView(phone);
  const url = new URL(deposit.props.newSource.uri).searchParams.get('redirectUrl');
  phone.device.views.emit(deposit, 'LoadingStart', { url, loading: true });
  await pageIsGone(phone);
  await phone.see('Like');
});

test('a callback that starts the app shows the link at once', async ({ startPhone, service }) => {
  const phone = startPhone({ link: 'velta://oauth/quintara/callback?status=success&code=c1' });
  await phone.see('Delete account');
  const reads = await service.received('GET /bot/api/velta-auth/status');
  expect(reads.length).toBeGreaterThan(0);
  expect(reads.filter(({ headers }) => !headers.authorization)).toEqual([]);
});
