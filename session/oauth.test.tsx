import AsyncStorage from '@react-native-async-storage/async-storage';
import { NativeModules } from 'react-native';

import { muteConsole } from '@/service/testConsole';

import { completeOauthAuth, fetchThirdPartyToken, type OauthTokenResult } from './oauth';

jest.mock('expo-constants', () => ({
  ...jest.requireActual('expo-constants'),
  __esModule: true,
  default: { expoConfig: { extra: { googleWebClientId: 'client-1' } } },
}));

const mockGoogle = { configure: jest.fn(), hasPlayServices: jest.fn(), signIn: jest.fn(), getTokens: jest.fn() };
jest.mock('@react-native-google-signin/google-signin', () => ({
  GoogleSignin: mockGoogle,
  statusCodes: { SIGN_IN_CANCELLED: '12501', IN_PROGRESS: 'ASYNC_OP_IN_PROGRESS' },
}));
const mockBrowser = jest.fn<Promise<{ type: string; url?: string }>, [string, string, object]>();
jest.mock('expo-web-browser', () => ({
  openAuthSessionAsync: (...session: [string, string, object]) => mockBrowser(...session),
  maybeCompleteAuthSession: () => {
    throw new Error('nothing is open');
  },
}));

const tokenFor = (claims: object) => `head.${btoa(JSON.stringify(claims)).replace(/=+$/, '')}.signature`;
/** Google's page, which answers with what it was given, except for the changes. */
const answering = (changes: { state?: string; nonce?: string; idToken?: string } = {}) =>
  mockBrowser.mockImplementation(async (address, returnUrl) => {
    const query = Object.fromEntries(new URL(address).searchParams);
    const idToken = changes.idToken ?? tokenFor({ nonce: changes.nonce ?? query.nonce });
    return { type: 'success', url: `${returnUrl}?id_token=${idToken}&state=${changes.state ?? query.state}` };
  });

beforeEach(() => {
  NativeModules.RNGoogleSignin = {};
  mockGoogle.hasPlayServices.mockReset().mockResolvedValue(true);
  mockGoogle.signIn.mockReset().mockResolvedValue({ type: 'success', data: { idToken: 'native-token' } });
  mockBrowser.mockReset();
  answering({ idToken: 'web-token' });
  muteConsole();
});

const failure = (message: string, code?: string) => Object.assign(new Error(message), { code });

test.each<[string, () => void, string]>([
  ['the phone signs in', () => {}, 'native-token'],
  ['no services on the phone', () => mockGoogle.hasPlayServices.mockResolvedValue(false), 'web-token'],
  ['they fail', () => mockGoogle.signIn.mockRejectedValue(failure('network', '7')), 'web-token'],
  ['the person gives up', () => mockGoogle.signIn.mockResolvedValue({ type: 'cancelled' }), 'OAUTH_CANCELLED'],
  [
    'one runs already',
    () => mockGoogle.signIn.mockRejectedValue(failure('', 'ASYNC_OP_IN_PROGRESS')),
    'OAUTH_CANCELLED',
  ],
  [
    'half a library',
    () => mockGoogle.signIn.mockRejectedValue(failure('RNGoogleSignin is null')),
    'GOOGLE_SDK_UNAVAILABLE',
  ],
  ['no native module', () => delete NativeModules.RNGoogleSignin, 'GOOGLE_SDK_UNAVAILABLE'],
])('Google: %s', async (_name, prepare, expected) => {
  prepare();
  expect(await fetchThirdPartyToken('GOOGLE').catch((error: Error) => error.message)).toBe(expected);
});

describe('in the browser', () => {
  beforeEach(() => mockGoogle.hasPlayServices.mockResolvedValue(false));

  test('the token belongs to this sign-in', async () => {
    answering();
    expect(await fetchThirdPartyToken('GOOGLE')).toMatch(/^head\./);
    const [address, returnUrl, options] = mockBrowser.mock.calls[0]!;
    const query = Object.fromEntries(new URL(address).searchParams);
    expect(query).toMatchObject({
      client_id: 'client-1',
      response_type: 'id_token',
      scope: 'openid profile email',
      prompt: 'select_account',
    });
    expect(query.redirect_uri).toMatch(/\/oauth\/google$/);
    expect(query).not.toHaveProperty('code_challenge');
    expect(returnUrl).toBe('velta://oauth/google/callback');
    expect(options).toEqual({ createTask: false, showInRecents: false });
  });

  test('the token of an earlier sign-in opens no later one', async () => {
    answering();
    answering({ idToken: await fetchThirdPartyToken('GOOGLE') });
    await expect(fetchThirdPartyToken('GOOGLE')).rejects.toThrow('GOOGLE_WEB_OAUTH_ERROR');
  });

  test.each<[string, () => void, string]>([
    ['another nonce', () => answering({ nonce: 'other' }), 'GOOGLE_WEB_OAUTH_ERROR'],
    ['no nonce', () => answering({ idToken: tokenFor({}) }), 'GOOGLE_WEB_OAUTH_ERROR'],
    ['another state', () => answering({ state: 'other' }), 'GOOGLE_WEB_OAUTH_ERROR'],
    ['no token', () => answering({ idToken: '' }), 'GOOGLE_WEB_ID_TOKEN_EMPTY'],
    ['closed', () => mockBrowser.mockResolvedValue({ type: 'dismiss' }), 'OAUTH_CANCELLED'],
    ['locked', () => mockBrowser.mockResolvedValue({ type: 'locked' }), 'GOOGLE_WEB_OAUTH_LOCKED'],
  ])('%s', async (_name, prepare, message) => {
    prepare();
    await expect(fetchThirdPartyToken('GOOGLE')).rejects.toThrow(message);
  });
});

test('there is no sign-in with Apple', async () => {
  await expect(fetchThirdPartyToken('APPLE')).rejects.toThrow('APPLE_SDK_UNAVAILABLE');
});

describe('what the service makes of it', () => {
  const setAuth = jest.fn(async () => {});
  const sent: [string, unknown][] = [];
  let reply: object;

  beforeEach(async () => {
    await AsyncStorage.clear();
    sent.length = 0;
    reply = { code: 200, data: { userId: 42, token: 'token-42' } };
    globalThis.fetch = jest.fn(async (url: string, { body }: { body: string }) => {
      sent.push([new URL(url).pathname, JSON.parse(body)]);
      return { status: 200, text: async () => JSON.stringify(reply) };
    }) as unknown as typeof fetch;
  });

  const complete = (result: Partial<OauthTokenResult>, region = 'HK') =>
    completeOauthAuth({
      oauthResult: { nextAction: 'LOGIN_SUCCESS', accessToken: 'one-time', ...result },
      region,
      setAuth,
      invitationCode: ' invite ',
    });

  test('a known account signs in', async () => {
    await complete({ email: 'user@example.com' });
    expect(sent).toEqual([['/account/api/token', { accessToken: 'one-time', type: 3, identity: 'user@example.com' }]]);
    expect(setAuth).toHaveBeenCalledWith('42', 'token-42', 'HK', 'user@example.com');
  });

  test('a new one registers, and begins with the questionnaire', async () => {
    await complete({ nextAction: 'REGIST_SUCCESS' }, '');
    expect(sent).toEqual([
      [
        '/account/api/users/accounts',
        { accessToken: 'one-time', type: 1, region: 'CN', activity: { invitationCode: 'invite' } },
      ],
    ]);
    expect(setAuth).toHaveBeenCalledWith('42', 'token-42', '', undefined);
    expect(await AsyncStorage.getItem('velta:onboarding:v1:production:42')).toContain('"step":0');
  });

  test.each([
    [{ accessToken: '' }, 'oauth access token missing'],
    [{ nextAction: 'NEED_LINK_CONFIRM' as const }, 'oauth requires link confirmation'],
    [{}, 'oauth identity missing'],
  ])('%j sends nothing', async (result, message) => {
    await expect(complete(result)).rejects.toThrow(message);
    expect(sent).toEqual([]);
  });

  test('a refusal signs nobody in', async () => {
    reply = { code: 200, data: { userId: 42 } };
    await expect(complete({ email: 'user@example.com' })).rejects.toThrow('oauth login failed');
    await expect(complete({ nextAction: 'REGIST_SUCCESS' })).rejects.toThrow('oauth register failed');
    expect(setAuth).not.toHaveBeenCalled();
  });
});
