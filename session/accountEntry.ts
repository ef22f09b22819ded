import { LoginType, RegisterType } from '@/service/api/enums';
import type { ApiEnvelope } from '@/service/requestTypes';
import { isRecord, textOf, textOrDigits } from '@/service/utils/unknownValues';

import type { AuthStoreState } from './authStore';
import { beginOnboarding } from './onboarding/onboardingStore';
import { ReadableError } from './signInFailure';
import { signInApi } from './signInService';

/** Somebody who has proven who they are, by a code or through Google. */
export interface ProvenAccount {
  /** The service's word for the proof. */
  accessToken: string;
  identity?: string;
  region: string;
  setAuth: AuthStoreState['setAuth'];
}

/** The service sends the user id as a number or a text; the app holds texts. */
function readSession({ code, data }: ApiEnvelope, failureText: string) {
  const fields = isRecord(data) ? data : {};
  const userId = textOrDigits(fields.userId || undefined);
  const token = textOf(fields.token);
  if (code !== 200 || !token || !userId) throw new ReadableError(failureText);
  return { userId, token };
}

/** Signs in to an account that exists. Resolves with the user's id. */
export async function logIn(account: ProvenAccount & { identity: string }, failureText: string): Promise<string> {
  const { accessToken, identity, region, setAuth } = account;
  const reply = await signInApi.login({ accessToken, type: LoginType.web, identity });
  const { userId, token } = readSession(reply, failureText);
  await setAuth(userId, token, region, identity);
  return userId;
}

/** Opens an account and signs in to it. Resolves with the user's id. */
export async function signUp(account: ProvenAccount, invitationCode: string, failureText: string): Promise<string> {
  const { accessToken, identity, region, setAuth } = account;
  const reply = await signInApi.register({
    accessToken,
    type: RegisterType.web,
    region: region || 'CN',
    activity: { invitationCode },
  });
  const { userId, token } = readSession(reply, failureText);
  // Before the sign-in: the guard of the signed-in screens looks for this record.
  await beginOnboarding(userId);
  await setAuth(userId, token, region, identity);
  return userId;
}
