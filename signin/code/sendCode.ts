import { veltaSensorsContext } from '@/analytics/funnelContext';
import { trackAuthOtpSend } from '@/analytics/trackers';
import { captchaTypeToSendChannel } from '@/analytics/valueMappers';
import type { CaptchaType } from '@/service/api/enums';
import { type RequestCaptchaToken, sendVerifiedCodeWithRiskCheck } from '@/session/signInService';

import { useVerifyCodeCooldownStore } from './verifyCodeCooldownStore';

/** Sends a code, unless the last one to this account is still fresh, and begins the count of the code screen. */
export async function sendCodeOnce(type: CaptchaType, identity: string, requestCaptchaToken: RequestCaptchaToken) {
  const { isInCooldown, markSent } = useVerifyCodeCooldownStore.getState();
  const alreadySent = isInCooldown(type, identity);
  if (!alreadySent) {
    await sendVerifiedCodeWithRiskCheck(type, identity, requestCaptchaToken);
    markSent(type, identity);
  }
  veltaSensorsContext.resetOtpSession();
  trackAuthOtpSend({
    send_channel: captchaTypeToSendChannel(type),
    send_type: alreadySent ? 'resend' : 'auto',
    resend_count: veltaSensorsContext.getOtpResendCount(),
  });
}

/** Sends another code because the person asked for one. */
export async function resendCode(type: CaptchaType, identity: string, requestCaptchaToken: RequestCaptchaToken) {
  await sendVerifiedCodeWithRiskCheck(type, identity, requestCaptchaToken);
  useVerifyCodeCooldownStore.getState().markSent(type, identity);
  trackAuthOtpSend({
    send_channel: captchaTypeToSendChannel(type),
    send_type: 'resend',
    resend_count: veltaSensorsContext.incrementOtpResendCount(),
  });
}
