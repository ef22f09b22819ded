import {
  buildQuintaraOAuthCallbackUrl,
  isGoogleOAuthCallbackUrl,
  isVeltaSchemeUrl,
  parseQuintaraFlowCallbackUrl,
  parseQuintaraOAuthCallbackUrl,
  quintaraOAuthCallbackRoutePath,
} from './deepLinks';

test.each([
  ['velta://oauth/google/callback?id_token=a#b', true],
  ['velta:///oauth/google/callback', true],
  ['rizuvad://oauth/google/callback/', true],
  ['/oauth/google/callback', true],
  ['oauth/google/callback', true],
  ['https://oauth/google/callback', false],
  ['velta://oauth/quintara/callback', false],
  ['', false],
])('%s ends the Google sign-in: %s', (url, expected) => {
  expect(isGoogleOAuthCallbackUrl(url)).toBe(expected);
});

test.each([
  ['rizuvad://oauth/quintara/callback?status=cancelled', { status: 'cancelled' }],
  ['/oauth/quintara/callback?status=error&message=a+b&reason=r', { status: 'error', message: 'a b', reason: 'r' }],
  ['velta://oauth/quintara/callback/?status=success&code=c%2B1', { status: 'success', code: 'c+1' }],
  ['velta://oauth/quintara/callback?status=Success', null],
  ['velta://oauth/quintara/callback', null],
  ['https://site.example/oauth/quintara/callback?status=success', null],
  ['', null],
])('the end of an authorisation: %s', (url, callback) => {
  expect(parseQuintaraOAuthCallbackUrl(url)).toEqual(callback);
});

test('the end of a flow page is no end of an authorisation', () => {
  const url = 'velta://quintara/flow/callback?status=success&target=deposit';
  expect(parseQuintaraFlowCallbackUrl(url)).toEqual({ status: 'success', target: 'deposit' });
  expect(parseQuintaraOAuthCallbackUrl(url)).toBeNull();
  expect(parseQuintaraFlowCallbackUrl('velta://oauth/quintara/callback?status=success')).toBeNull();
});

test('a callback becomes a route without its fragment', () => {
  expect(quintaraOAuthCallbackRoutePath('rizuvad://oauth/quintara/callback?status=error&code=1#top')).toBe(
    '/oauth/quintara/callback?status=error&code=1',
  );
  expect(quintaraOAuthCallbackRoutePath('velta://oauth/google/callback?status=error')).toBeNull();
});

test('a built callback leaves out what is empty', () => {
  expect(buildQuintaraOAuthCallbackUrl({ status: 'success', code: '', message: 'all done' })).toBe(
    'velta://oauth/quintara/callback?status=success&message=all+done',
  );
});

test('only the own schemes count', () => {
  expect(['velta://x', 'RIZUVAD://x', 'chat/1'].every(isVeltaSchemeUrl)).toBe(true);
  expect(['https://x', 'not a link'].some(isVeltaSchemeUrl)).toBe(false);
});
