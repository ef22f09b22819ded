import { useLocalSearchParams, useRouter } from 'expo-router';
import { Text, View } from 'react-native';

import { veltaSensorsContext } from '@/analytics/funnelContext';
import { trackAuthOtpResult, trackAuthResult } from '@/analytics/trackers';
import { captchaTypeToSendChannel, mapOtpFailReason, oauthProviderToMethod } from '@/analytics/valueMappers';
import { useLocaleStore } from '@/i18n/localeStore';
import { useTranslation } from '@/i18n/useTranslation';
import { CaptchaType } from '@/service/api/enums';
import { isNoReplyError, networkErrorText } from '@/service/apiErrors';
import { validateEmail } from '@/service/utils/validators';
import { useAuthStore } from '@/session/authStore';
import { completeOauthAuth, type OauthTokenResult } from '@/session/oauth';
import { beginSignIn, SignInOutdatedError } from '@/session/signInAttempt';
import { explainSignInFailure, ReadableError } from '@/session/signInFailure';
import { signInApi, validateCodeIsSafety } from '@/session/signInService';
import { type OauthPending, useAuthOauthPendingStore } from '@/session/signOut';
import { useAliyunCaptchaWebView } from '@/shell/webview/useAliyunCaptchaWebView';

import { CodeEntryView } from '../code/CodeEntryView';
import { useCodeEntry } from '../code/useCodeEntry';
import { useVerifyCodeCooldownStore } from '../code/verifyCodeCooldownStore';
import { leaveSignIn } from '../leaveSignIn';
import { AuthContinueButton, AuthLoginBackground, AuthLoginPage, useAuthScreenNavigation } from '../pageKit';
import { AUTH_FONT, AUTH_RESEND_MUTED } from '../tokens';
import { type ScreenPresence, useScreenPresence } from '../useScreenPresence';

type Translate = (key: string) => string;

const EXPIRED_MESSAGES = ['chat.authExpired', 'authExpired'];
/** The key of a text that nobody translated. */
const BARE_TEXT_KEY = /^[a-z-]+\.[A-Za-z0-9_.-]+$/;

/** The text for a failed call of the linking; one that only developers understand is replaced. */
export function mapOauthBindError(failure: unknown, translate: Translate): string {
  if (isNoReplyError(failure)) return networkErrorText();
  const message = (failure as { message?: unknown } | null | undefined)?.message;
  const text = typeof message === 'string' ? message.trim() : '';
  const readable = text && !EXPIRED_MESSAGES.includes(text) && !BARE_TEXT_KEY.test(text);
  return readable ? text : translate('velta-login-bind-failed');
}

interface Linking {
  type: CaptchaType;
  identity: string;
  code: string;
  pending: OauthPending;
  translate: Translate;
  screen: ScreenPresence;
}

async function link({ type, identity, code, pending, translate }: Linking, isWanted: () => boolean) {
  const { channel, provider, thirdToken } = pending;
  const readably = <T,>(call: Promise<T>) =>
    call.catch((failure: unknown) => {
      const isOfPlatform = failure instanceof Error && !(failure instanceof ReadableError);
      throw isOfPlatform ? failure : new ReadableError(mapOauthBindError(failure, translate));
    });

  const bindToken = (await readably(validateCodeIsSafety(type, identity, code)))?.accessToken;
  if (!bindToken) throw new ReadableError(translate('velta-login-bind-token-missing'));
  // Who has gone back wants no link.
  if (!isWanted()) throw new SignInOutdatedError();
  const binding = await readably(signInApi.bindOauthByChannel(channel, { thirdToken, bindToken }));
  if (binding.code !== 200) throw new ReadableError(translate('velta-login-bind-failed'));

  const reply = await readably(signInApi.verifyOauthToken(channel, { provider, thirdToken }));
  const oauthResult = reply.data as OauthTokenResult | null | undefined;
  if (reply.code !== 200 || !oauthResult) throw new ReadableError(translate('velta-login-oauth-failed'));
  if (oauthResult.nextAction === 'NEED_LINK_CONFIRM')
    throw new ReadableError(translate('velta-login-bind-still-needed'));
  const { region, setAuth } = useAuthStore.getState();
  await readably(completeOauthAuth({ oauthResult, region, setAuth, identityFallback: identity, isWanted }));
}

/** Links the Google account, then signs in. Resolves with the text of a failure, or with null. */
async function linkAndSignIn(linking: Linking) {
  const sendChannel = captchaTypeToSendChannel(linking.type);
  const authMethod = oauthProviderToMethod(linking.pending.provider);
  const page = () => ({
    resend_count: veltaSensorsContext.getOtpResendCount(),
    time_on_page: veltaSensorsContext.getOtpTimeOnPageSec(),
    scene: 'login',
  });
  const isWanted = beginSignIn(linking.screen.isThere);
  try {
    await link(linking, isWanted);
    trackAuthOtpResult({ send_channel: sendChannel, is_success: true, ...page() });
    trackAuthResult({ auth_type: 'login', auth_method: authMethod, status: 'success' });
    await leaveSignIn('login', linking.screen);
    useVerifyCodeCooldownStore.getState().clear();
    useAuthOauthPendingStore.getState().clearPending();
    return null;
  } catch (error) {
    if (!isWanted()) return null;
    const failureText = linking.translate('velta-login-bind-failed');
    const failReason = mapOtpFailReason(error instanceof Error ? error.message : failureText);
    trackAuthOtpResult({ send_channel: sendChannel, is_success: false, fail_reason: failReason, ...page() });
    trackAuthResult({ auth_type: 'login', auth_method: authMethod, status: 'fail', fail_reason: failReason });
    return explainSignInFailure(error, failureText);
  }
}

type BindParams = Partial<Record<'identity' | 'accountType' | 'displayLabel', string>>;

export function OauthBindScreen() {
  const { t } = useTranslation('velta-auth');
  const router = useRouter();
  const screen = useScreenPresence();
  const params = useLocalSearchParams<BindParams>();
  const pending = useAuthOauthPendingStore((state) => state.pending);
  const identity = (params.identity ?? pending?.email ?? '').trim();
  const type = Number(params.accountType ?? CaptchaType.email) as CaptchaType;
  const hasContext = pending !== null && validateEmail(identity);

  const { requestAliyunCaptchaToken, captchaModal } = useAliyunCaptchaWebView(useLocaleStore((state) => state.locale));
  const navigation = useAuthScreenNavigation();
  const entry = useCodeEntry({
    accountType: type,
    identity,
    requestCaptchaToken: requestAliyunCaptchaToken,
    ready: hasContext,
    scene: 'login',
    submit: async (code) => pending && linkAndSignIn({ type, identity, code, pending, translate: t, screen }),
  });

  // A finished sign-in has cleared the context a moment before the next screen comes.
  if (!hasContext && !entry.loading) {
    return (
      <AuthLoginBackground>
        <AuthLoginPage headerInset={navigation.headerInset}>
          <View className="flex-1 justify-center gap-4">
            <Text
              className="text-center"
              style={{ fontFamily: AUTH_FONT.sans, fontSize: 16, lineHeight: 24, color: AUTH_RESEND_MUTED }}
            >
              {t('velta-login-bind-missing-context')}
            </Text>
            <AuthContinueButton text={t('continue')} onPress={() => router.replace('/(auth)/account')} />
          </View>
        </AuthLoginPage>
      </AuthLoginBackground>
    );
  }
  return (
    <CodeEntryView
      navigation={navigation}
      entry={entry}
      displayLabel={params.displayLabel ?? identity}
      captchaModal={captchaModal}
    />
  );
}
