import type { AuthRequest } from 'expo-auth-session';

import { getPendingInviteCodeWithWait } from '@/analytics/delivery/inviteCode';
import { bindSensorsAfterNativeLogin } from '@/analytics/delivery/signInBinding';
import { type BrowserSession, type BrowserSessionOptions, loadBrowserSession } from '@/platform/browserSession';
import { type GoogleSignIn, loadGoogleSignIn } from '@/platform/googleSignIn';
import { randomUuid } from '@/platform/random';
import { OauthProvider } from '@/service/api/enums';
import { buildSetting } from '@/service/buildSettings';
import { getGoogleWebOAuthRedirectUri } from '@/service/websiteUrls';

import { logIn, signUp } from './accountEntry';
import type { AuthStoreState } from './authStore';
import { googleOAuthRedirectUri } from './deepLinks';
import { beginSignIn } from './signInAttempt';
import { ReadableError } from './signInFailure';

// Loaded at first use: only the road through the browser needs it.
const authSessions = () => require('expo-auth-session') as typeof import('expo-auth-session');

/** Per provider the path segment of the service's endpoints, and its number for the kind of sign-in. */
export const OAUTH_PROVIDER_META = {
  [OauthProvider.GOOGLE]: { channel: 'google', oauthType: 2 },
  [OauthProvider.APPLE]: { channel: 'apple', oauthType: 3 },
} as const;

export interface OauthTokenResult {
  nextAction: 'LOGIN_SUCCESS' | 'REGIST_SUCCESS' | 'NEED_LINK_CONFIRM';
  accessToken: string;
  email?: string | null;
}

export class OauthCancelledError extends Error {
  override name = 'OauthCancelledError';
  constructor() {
    super('OAUTH_CANCELLED');
  }
}

export class OauthSdkUnavailableError extends Error {
  override name = 'OauthSdkUnavailableError';
  constructor(provider: `${OauthProvider}`) {
    super(`${provider}_SDK_UNAVAILABLE`);
  }
}

export class OauthConfigMissingError extends Error {
  override name = 'OauthConfigMissingError';
  constructor(provider: `${OauthProvider}`) {
    super(`${provider}_CONFIG_MISSING`);
  }
}

export class AuthBrowserUnavailableError extends Error {
  override name = 'AuthBrowserUnavailableError';
  constructor() {
    super('AUTH_BROWSER_UNAVAILABLE');
  }
}

let browserSession: BrowserSession | undefined;

function getBrowserSession(): BrowserSession {
  try {
    return (browserSession ??= loadBrowserSession());
  } catch {
    throw new AuthBrowserUnavailableError();
  }
}

let primed = false;

/** Completes, once, a session that the browser may still hold open from an earlier run. */
export function primeAuthBrowserSession() {
  if (primed) return;
  primed = true;
  try {
    getBrowserSession().maybeCompleteAuthSession();
  } catch {
    // Nothing was open.
  }
}

/** Opens a page in the system's browser until it leads to the return address, or is closed. */
export async function openAuthSessionAsync(url: string, returnUrl: string, options?: BrowserSessionOptions) {
  primeAuthBrowserSession();
  return getBrowserSession().openAuthSessionAsync(url, returnUrl, {
    createTask: false,
    showInRecents: false,
    ...options,
  });
}

/** The provider's ID token for the account that the person chooses. */
export async function fetchThirdPartyToken(provider: `${OauthProvider}`): Promise<string> {
  if (provider !== OauthProvider.GOOGLE) throw new OauthSdkUnavailableError(OauthProvider.APPLE);
  const webClientId = buildSetting('googleWebClientId').trim();
  if (!webClientId) throw new OauthConfigMissingError(OauthProvider.GOOGLE);
  const google = loadGoogleSignIn();
  if (!google) throw new OauthSdkUnavailableError(OauthProvider.GOOGLE);
  return (await nativeIdToken(google, webClientId)) ?? webIdToken(webClientId);
}

const lacksNativeModule = (error: unknown) =>
  /RNGoogleSignin|could not be found/.test(error instanceof Error ? error.message : String(error));

/** Null when the phone can't do it; the sign-in then goes on in the browser. */
async function nativeIdToken({ client, statusCodes }: GoogleSignIn, webClientId: string): Promise<string | null> {
  try {
    client.configure({ webClientId, offlineAccess: false });
    if (!(await client.hasPlayServices({ showPlayServicesUpdateDialog: false }))) return null;
    const response = await client.signIn();
    if (response.type === 'cancelled') throw new OauthCancelledError();
    if (response.type !== 'success') return null;
    return response.data?.idToken || (await client.getTokens?.())?.idToken || null;
  } catch (error) {
    if (error instanceof OauthCancelledError) throw error;
    const code = (error as { code?: unknown } | null)?.code;
    if (code && [statusCodes.SIGN_IN_CANCELLED, statusCodes.IN_PROGRESS].includes(String(code))) {
      throw new OauthCancelledError();
    }
    if (lacksNativeModule(error)) throw new OauthSdkUnavailableError(OauthProvider.GOOGLE);
    return null;
  }
}

const GOOGLE_ENDPOINTS = {
  authorizationEndpoint: 'https://accounts.google.com/o/oauth2/v2/auth',
  tokenEndpoint: 'https://oauth2.googleapis.com/token',
  revocationEndpoint: 'https://oauth2.googleapis.com/revoke',
};

function createGoogleRequest(clientId: string, nonce: string): AuthRequest {
  try {
    const { AuthRequest, ResponseType } = authSessions();
    return new AuthRequest({
      clientId,
      redirectUri: getGoogleWebOAuthRedirectUri(),
      responseType: ResponseType.IdToken,
      usePKCE: false,
      scopes: ['openid', 'profile', 'email'],
      extraParams: { nonce, prompt: 'select_account' },
    });
  } catch {
    throw new OauthSdkUnavailableError(OauthProvider.GOOGLE);
  }
}

const webFailure = (type: string) =>
  type === 'cancel' || type === 'dismiss'
    ? new OauthCancelledError()
    : new Error(`GOOGLE_WEB_OAUTH_${type.toUpperCase()}`);

async function webIdToken(clientId: string): Promise<string> {
  primeAuthBrowserSession();
  const nonce = randomUuid();
  const request = createGoogleRequest(clientId, nonce);
  const result = await openAuthSessionAsync(await request.makeAuthUrlAsync(GOOGLE_ENDPOINTS), googleOAuthRedirectUri());
  if (result.type !== 'success' || !result.url) throw webFailure(result.type);
  // Compares the `state` of the address with the one that was sent.
  const parsed = request.parseReturnUrl(result.url);
  if (parsed.type !== 'success') throw webFailure(parsed.type);
  const idToken = parsed.params.id_token || parsed.authentication?.idToken;
  if (!idToken) throw new Error('GOOGLE_WEB_ID_TOKEN_EMPTY');
  const claims = readClaims(idToken);
  // A token that was made for another sign-in must not open this one.
  if (claims && claims.nonce !== nonce) throw webFailure('error');
  return idToken;
}

/** The claims of a token, unchecked; null for a text that is none, which the service refuses. */
function readClaims(token: string): { nonce?: unknown } | null {
  try {
    const payload = (token.split('.')[1] ?? '').replace(/-/g, '+').replace(/_/g, '/');
    const claims: unknown = JSON.parse(atob(payload.padEnd(Math.ceil(payload.length / 4) * 4, '=')));
    return typeof claims === 'object' ? claims : null;
  } catch {
    return null;
  }
}

interface OauthCompletion {
  oauthResult: OauthTokenResult;
  region: string;
  setAuth: AuthStoreState['setAuth'];
  /** Used when Google gave no address. */
  identityFallback?: string | null;
  /** Wins over the code with which the person came. */
  invitationCode?: string;
  /** Whether this sign-in still counts, from `beginSignIn`. */
  isWanted?: () => boolean;
}

/** Signs in, or registers, with what the service made of the provider's token. */
export async function completeOauthAuth({
  oauthResult: { accessToken, nextAction, email },
  region,
  setAuth,
  identityFallback,
  invitationCode,
  isWanted = beginSignIn(),
}: OauthCompletion): Promise<void> {
  if (!accessToken) throw new ReadableError('oauth access token missing');
  const identity = email || identityFallback || undefined;
  const findInviteCode = async () => invitationCode?.trim() || (await getPendingInviteCodeWithWait()) || '';

  if (nextAction === 'LOGIN_SUCCESS') {
    if (!identity) throw new ReadableError('oauth identity missing');
    const userId = await logIn({ accessToken, identity, region, setAuth, isWanted }, 'oauth login failed');
    await bindSensorsAfterNativeLogin(userId, await findInviteCode());
    return;
  }

  if (nextAction !== 'REGIST_SUCCESS') throw new ReadableError('oauth requires link confirmation');
  const inviteCode = await findInviteCode();
  const userId = await signUp(
    { accessToken, identity, region, setAuth, isWanted },
    inviteCode,
    'oauth register failed',
  );
  await bindSensorsAfterNativeLogin(userId, inviteCode);
}
