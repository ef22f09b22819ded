/*
 * Takes a person from the typed code to a signed-in session. CodeScreen reads the account from the
 * route and hands signInWithCode to useCodeEntry, which calls it with each complete code. That
 * function trades the code for an access token, asks whether the account exists, signs up or logs
 * in, reports the result and leaves the sign-in. A failure travels back as text for the toast,
 * while null means there is nothing to show.
 */
import { useLocalSearchParams } from 'expo-router';

import { getPendingInviteCodeWithWait } from '@/analytics/delivery/inviteCode';
import { bindSensorsAfterNativeLogin } from '@/analytics/delivery/signInBinding';
import { veltaSensorsContext } from '@/analytics/funnelContext';
import { trackAuthOtpResult, trackAuthResult } from '@/analytics/trackers';
import { captchaTypeToAuthMethod, captchaTypeToSendChannel, mapOtpFailReason } from '@/analytics/valueMappers';
import { useLocaleStore } from '@/i18n/localeStore';
import { useTranslation } from '@/i18n/useTranslation';
import { type CaptchaType } from '@/service/api/enums';
import { logIn, signUp } from '@/session/accountEntry';
import { useAuthStore } from '@/session/authStore';
import { beginSignIn } from '@/session/signInAttempt';
import { explainSignInFailure, ReadableError } from '@/session/signInFailure';
import { signInApi, validateCodeIsSafety } from '@/session/signInService';
import { useAliyunCaptchaWebView } from '@/shell/webview/useAliyunCaptchaWebView';

import { leaveSignIn } from '../leaveSignIn';
import { useAuthScreenNavigation } from '../pageKit';
import { type ScreenPresence, useScreenPresence } from '../useScreenPresence';
import { CodeEntryView } from './CodeEntryView';
import { useCodeEntry } from './useCodeEntry';
import { useVerifyCodeCooldownStore } from './verifyCodeCooldownStore';

interface CodeSignIn {
  type: CaptchaType;
  identity: string;
  code: string;
  /** Shown when the service gives no reason. */
  failureText: string;
  screen: ScreenPresence;
}

/** From the typed code to the first signed-in screen. Resolves with the text of a failure, or with null. */
async function signInWithCode({ type, identity, code, failureText, screen }: CodeSignIn) {
  const sendChannel = captchaTypeToSendChannel(type);
  const authMethod = captchaTypeToAuthMethod(type);
  // A function, so that both numbers are read when the result is reported and not when the attempt
  // begins.
  const page = () => ({
    resend_count: veltaSensorsContext.getOtpResendCount(),
    time_on_page: veltaSensorsContext.getOtpTimeOnPageSec(),
  });
  // The check goes along to signUp and logIn and is asked again in the catch, so an attempt that
  // was left or overtaken can be told apart at each of these points.
  const isWanted = beginSignIn(screen.isThere);
  // Declared outside the try because the catch reads it. A failure before the lookup is reported
  // as a login.
  let isNew = false;
  try {
    const accessToken = (await validateCodeIsSafety(type, identity, code))?.accessToken;
    if (!accessToken) throw new ReadableError(failureText);
    const lookup = await signInApi.isRegister(type, identity);
    // A failed lookup must stop here: without data nobody knows whether the account exists, and a
    // guess could register a person twice.
    if (lookup.code !== 200 || !lookup.data) throw new ReadableError(failureText);
    isNew = !lookup.data.existent;
    // Awaited for known accounts too, since the binding after the sign-in takes the code in both
    // cases.
    const inviteCode = await getPendingInviteCodeWithWait();
    const { region, setAuth } = useAuthStore.getState();
    const account = { accessToken, identity, region, setAuth, isWanted };
    const userId = await (isNew ? signUp(account, inviteCode, failureText) : logIn(account, failureText));
    await bindSensorsAfterNativeLogin(userId, inviteCode);

    const scene = isNew ? 'register' : 'login';
    trackAuthOtpResult({ send_channel: sendChannel, is_success: true, ...page(), scene });
    trackAuthResult({
      auth_type: isNew ? 'signup' : 'login',
      auth_method: authMethod,
      status: 'success',
      user_id: userId,
    });
    // Reached only after a successful sign-in; a refused code leaves the wait for the next one
    // running.
    useVerifyCodeCooldownStore.getState().clear();
    await leaveSignIn(scene, screen);
    return null;
  } catch (error) {
    // An attempt that is no longer wanted ends silently, with neither a failure report nor a
    // toast.
    if (!isWanted()) return null;
    const failReason = mapOtpFailReason(error instanceof Error ? error.message : failureText);
    trackAuthOtpResult({ send_channel: sendChannel, is_success: false, fail_reason: failReason, ...page() });
    trackAuthResult({
      auth_type: isNew ? 'signup' : 'login',
      auth_method: authMethod,
      status: 'fail',
      fail_reason: failReason,
    });
    return explainSignInFailure(error, failureText);
  }
}

type CodeParams = Partial<Record<'identity' | 'accountType' | 'displayLabel', string>>;

export function CodeScreen() {
  const { t } = useTranslation('velta-auth');
  const screen = useScreenPresence();
  const { identity = '', accountType = '', displayLabel = '' } = useLocalSearchParams<CodeParams>();
  // Route parameters are text, while the cooldown store compares with !==. "2" has to become 2 or
  // no sent code would ever match; a missing parameter becomes 0.
  const type = Number(accountType) as CaptchaType;
  const { requestAliyunCaptchaToken, captchaModal } = useAliyunCaptchaWebView(useLocaleStore((state) => state.locale));
  const navigation = useAuthScreenNavigation();
  const entry = useCodeEntry({
    accountType: type,
    identity,
    requestCaptchaToken: requestAliyunCaptchaToken,
    // May be a new function at each render: useCodeEntry calls it through an effect event, so no
    // effect runs again because of it.
    submit: (code) => signInWithCode({ type, identity, code, failureText: t('loginFailed'), screen }),
  });
  return (
    <CodeEntryView navigation={navigation} entry={entry} displayLabel={displayLabel} captchaModal={captchaModal} />
  );
}
