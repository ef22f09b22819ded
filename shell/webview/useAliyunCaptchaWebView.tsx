import { type ReactNode, useEffect, useRef, useState } from 'react';

import { log2sensors } from '@/analytics/delivery/sensorsClient';
import { sensorsLogWithAliCaptchaInitial, sensorsLogWithAliCaptchaVerify } from '@/analytics/funnelSenders';
import { keyboard } from '@/platform/keyboard';
import { CaptchaVerificationFailedError } from '@/session/signInService';

import { AliCaptchaWebViewModal, type CaptchaPresentationMode } from './AliCaptchaWebViewModal';
import { createAliyunCaptchaHtml } from './captchaPage';

interface PendingRequest {
  resolve: (token?: string) => void;
  reject: (error: Error) => void;
}

interface AliyunCaptcha {
  /** Resolves with the token of a solved captcha, or with nothing when the person gave up. */
  requestAliyunCaptchaToken: () => Promise<string | undefined>;
  /** The screen draws this. */
  captchaModal: ReactNode;
  /** Closes an open captcha as if the person had given up. */
  cancelCaptcha: () => void;
}

/** Lets a screen ask for a solved captcha as for any other value. */
export function useAliyunCaptchaWebView(
  locale: string,
  presentationMode: CaptchaPresentationMode = 'modal',
): AliyunCaptcha {
  const [visible, setVisible] = useState(false);
  const pending = useRef<PendingRequest>(undefined);

  const takePending = () => {
    const request = pending.current;
    pending.current = undefined;
    return request;
  };

  useEffect(
    () => () => {
      pending.current?.resolve();
      pending.current = undefined;
    },
    [],
  );

  const requestAliyunCaptchaToken = () =>
    new Promise<string | undefined>((resolve, reject) => {
      // The action behind an earlier request must not wait for ever.
      takePending()?.resolve();
      pending.current = { resolve, reject };
      sensorsLogWithAliCaptchaInitial(true, log2sensors);
      // The captcha stands in the middle of the window, where the keyboard would cover it.
      keyboard.dismiss();
      setVisible(true);
    });

  const succeed = (token: string) => {
    sensorsLogWithAliCaptchaVerify(true, log2sensors);
    setVisible(false);
    takePending()?.resolve(token);
  };

  const dismiss = (message?: string) => {
    sensorsLogWithAliCaptchaVerify(false, log2sensors);
    setVisible(false);
    const request = takePending();
    if (!message || message === 'captcha_user_closed') request?.resolve();
    else request?.reject(new CaptchaVerificationFailedError());
  };

  return {
    requestAliyunCaptchaToken,
    cancelCaptcha: () => {
      if (pending.current) dismiss();
    },
    captchaModal: (
      <AliCaptchaWebViewModal
        visible={visible}
        html={createAliyunCaptchaHtml(locale)}
        presentationMode={presentationMode}
        onSuccess={succeed}
        onDismiss={dismiss}
      />
    ),
  };
}
