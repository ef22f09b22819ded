import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import { AppState } from 'react-native';

import { veltaSensorsContext } from '@/analytics/funnelContext';
import { trackAuthOtpView } from '@/analytics/trackers';
import { captchaTypeToSendChannel } from '@/analytics/valueMappers';
import { useTranslation } from '@/i18n/useTranslation';
import type { CaptchaType } from '@/service/api/enums';
import { showGlobalToast } from '@/service/toast/globalToast';
import { validateValidateCode } from '@/service/utils/validators';
import { handleCaptchaFlowError, mapSendVerifiedCodeError, type RequestCaptchaToken } from '@/session/signInService';

import { LOGIN_RESEND_COOLDOWN_SECONDS } from '../tokens';
import { resendCode } from './sendCode';
import { useVerifyCodeCooldownStore } from './verifyCodeCooldownStore';

/** The red cells stay this long, then the code is emptied. */
const ERROR_MS = 420;

/** Counts down by itself, and looks again after the app was left: timers stand still there. */
function useResendCountdown(accountType: CaptchaType, identity: string) {
  const read = () => useVerifyCodeCooldownStore.getState().getRemainingSeconds(accountType, identity);
  const account = `${accountType} ${identity}`;
  const [countdown, setCountdown] = useState(() => ({ account, seconds: read() }));
  if (countdown.account !== account) setCountdown({ account, seconds: read() });

  const setSeconds = (seconds: number) => setCountdown({ account, seconds });
  const readAgain = useEffectEvent(() => setSeconds(read()));
  useEffect(() => {
    const tick = setInterval(
      () => setCountdown(({ account, seconds }) => ({ account, seconds: Math.max(0, seconds - 1) })),
      1000,
    );
    const activation = AppState.addEventListener('change', (state) => {
      if (state === 'active') readAgain();
    });
    return () => {
      clearInterval(tick);
      activation.remove();
    };
  }, []);
  return [countdown.seconds, setSeconds] as const;
}

interface CodeEntryOptions {
  accountType: CaptchaType;
  /** The account to which the code went. */
  identity: string;
  /** Gets each complete code once. Resolves with the text to show when it failed, or with null. */
  submit: (code: string) => Promise<string | null>;
  requestCaptchaToken: RequestCaptchaToken;
  /** Whether a complete code may be submitted. */
  ready?: boolean;
  /** Added to the report of the page. */
  scene?: string;
}

/** What the two screens that ask for a code have in common: typing, submitting by itself, and sending again. */
export function useCodeEntry({
  accountType,
  identity,
  submit,
  requestCaptchaToken,
  ready = true,
  scene,
}: CodeEntryOptions) {
  const { t } = useTranslation('velta-auth');
  const [code, setCode] = useState('');
  const [loading, setLoading] = useState(false);
  const [error, setError] = useState(false);
  const [remainingSeconds, setRemainingSeconds] = useResendCountdown(accountType, identity);
  const submitted = useRef(false);
  const [resending, setResending] = useState(false);
  /** Two presses can arrive before the first one shows. */
  const resendPressed = useRef(false);
  const errorTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const sendChannel = captchaTypeToSendChannel(accountType);

  useFocusEffect(
    // A new function would count as a new visit.
    useCallback(() => {
      veltaSensorsContext.markOtpPageEnter();
      trackAuthOtpView({ send_channel: sendChannel, ...(scene && { scene }) });
    }, [sendChannel, scene]),
  );

  const run = useEffectEvent(async () => {
    setError(false);
    setLoading(true);
    const failure = await submit(code);
    // The cells stay dimmed until the next screen has taken over.
    if (failure === null) return;
    setLoading(false);
    setError(true);
    showGlobalToast(failure);
    errorTimer.current = setTimeout(() => {
      setError(false);
      setCode('');
    }, ERROR_MS);
  });
  useEffect(() => {
    if (!validateValidateCode(code)) submitted.current = false;
    else if (ready && !loading && !submitted.current) {
      submitted.current = true;
      void run();
    }
  }, [code, loading, ready]);
  useEffect(() => () => clearTimeout(errorTimer.current), []);

  const resend = async () => {
    if (remainingSeconds > 0 || resendPressed.current) return;
    resendPressed.current = true;
    setResending(true);
    setError(false);
    const failure = await resendCode(accountType, identity, requestCaptchaToken).then(
      () => null,
      (reason: unknown) => ({ reason }),
    );
    resendPressed.current = false;
    setResending(false);
    if (!failure) {
      setRemainingSeconds(LOGIN_RESEND_COOLDOWN_SECONDS);
      showGlobalToast(t('velta-login-code-sent'));
    } else if (!handleCaptchaFlowError(failure.reason, t, showGlobalToast)) {
      const text = mapSendVerifiedCodeError(failure.reason, t);
      if (text) showGlobalToast(text);
    }
  };

  const type = (value: string) => {
    setCode(value);
    setError(false);
  };

  return { accountType, code, loading, error, remainingSeconds, resending, type, resend };
}
