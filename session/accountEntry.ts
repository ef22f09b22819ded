import { LoginType, RegisterType } from '@/service/api/enums';
import type { ApiEnvelope } from '@/service/requestTypes';
import { isRecord, textOf, textOrDigits } from '@/service/utils/unknownValues';

import { type AuthStoreState, useAuthStore } from './authStore';
import { beginOnboarding } from './onboarding/onboardingStore';
import { beginSignIn, SignInOutdatedError } from './signInAttempt';
import { ReadableError } from './signInFailure';
import { signInApi } from './signInService';

/** Somebody who has proven who they are, by a code or through Google. */
interface ProvenAccount {
  /** The service's word for the proof. */
  accessToken: string;
  identity?: string;
  region: string;
  setAuth: AuthStoreState['setAuth'];
  /** Whether this sign-in still counts, from `beginSignIn`. */
  isWanted?: () => boolean;
}

/** The service sends the user id as a number or a text; the app holds texts. */
function readSession({ code, data }: ApiEnvelope, failureText: string) {
  const fields = isRecord(data) ? data : {};
  const userId = textOrDigits(fields.userId || undefined);
  const token = textOf(fields.token);
  if (code !== 200 || !token || !userId) throw new ReadableError(failureText);
  return { userId, token };
}

/** Every sign-in passes here: a late reply, or one that nobody waits for any more, signs nobody in. */
async function enter(
  { identity, region, setAuth, isWanted = beginSignIn() }: ProvenAccount,
  ask: () => Promise<ApiEnvelope>,
  failureText: string,
  prepare?: (userId: string) => Promise<void>,
): Promise<string> {
  const check = () => {
    if (!isWanted()) throw new SignInOutdatedError();
  };
  check();
  const { userId, token } = readSession(await ask(), failureText);
  check();
  await prepare?.(userId);
  const { userId: before, logout } = useAuthStore.getState();
  // Somebody went back when the sign-in had just gone through, and took another account.
  if (before && before !== userId) await logout();
  check();
  await setAuth(userId, token, region, identity);
  return userId;
}

/** Signs in to an account that exists. Resolves with the user's id. */
export function logIn(account: ProvenAccount & { identity: string }, failureText: string): Promise<string> {
  const { accessToken, identity } = account;
  return enter(account, () => signInApi.login({ accessToken, type: LoginType.web, identity }), failureText);
}

/** Opens an account and signs in to it. Resolves with the user's id. */
export function signUp(account: ProvenAccount, invitationCode: string, failureText: string): Promise<string> {
  const { accessToken, region } = account;
  const details = { accessToken, type: RegisterType.web, region: region || 'CN', activity: { invitationCode } };
  // The guard of the signed-in screens looks for the record that `beginOnboarding` makes.
  return enter(account, () => signInApi.register(details), failureText, beginOnboarding);
}
