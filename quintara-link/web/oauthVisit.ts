import type { router as appRouter } from 'expo-router';

import { isQuintaraOAuthCallbackUrl, parseQuintaraOAuthCallbackUrl } from '@/session/deepLinks';

import {
  dismissQuintaraOAuthCancelled,
  isQuintaraOAuthCallbackRecentlyHandled,
  processQuintaraOAuthCallbackUrl,
} from '../oauthCallback';
import {
  type BindCancelType,
  cancelQuintaraOAuthWebViewSession,
  leaveQuintaraOAuthScreen,
  type QuintaraAuthSessionResult,
  resolveQuintaraOAuthWebViewSession,
  setQuintaraOAuthWebViewCallbackListener,
} from '../oauthWebViewSession';
import { clearPendingQuintaraAuthReturnTo } from '../returnTarget';

export function resultFromCallbackUrl(url: string): QuintaraAuthSessionResult {
  const callback = parseQuintaraOAuthCallbackUrl(url);
  if (!callback) return { type: 'error', message: 'QUINTARA_AUTH_CALLBACK_INVALID' };
  const { status, message, reason } = callback;
  if (status === 'cancelled') return { type: 'cancelled', cancelType: 'quintara_deny' };
  if (status === 'error') return { type: 'error', message: message || 'QUINTARA_AUTH_DENIED', reason };
  return { type: 'success' };
}

/** One showing of the brokerage's page. However many ways its end arrives by, the waiting session gets one result. */
export function createOAuthVisit(router: typeof appRouter) {
  let phase: 'open' | 'processing' | 'resolved' = 'open';
  let screenIsGone = false;

  function finish(result: QuintaraAuthSessionResult) {
    if (phase === 'resolved') return;
    phase = 'resolved';
    resolveQuintaraOAuthWebViewSession(result);
    if (!screenIsGone) leaveQuintaraOAuthScreen(router);
  }

  async function process(url: string, result: QuintaraAuthSessionResult) {
    phase = 'processing';
    const outcome = await processQuintaraOAuthCallbackUrl(url, router, { navigate: false }).then(
      () => result,
      () => ({ type: 'error', message: 'QUINTARA_AUTH_CALLBACK_FAILED' }) as const,
    );
    clearPendingQuintaraAuthReturnTo();
    finish(outcome);
  }

  function handleCallback(url: string) {
    if (phase !== 'open' || !isQuintaraOAuthCallbackUrl(url)) return;
    const result = resultFromCallbackUrl(url);
    if (isQuintaraOAuthCallbackRecentlyHandled(url)) return finish(result);
    if (result.type !== 'cancelled') return void process(url, result);
    dismissQuintaraOAuthCancelled(url);
    finish(result);
  }

  return {
    finish,
    handleCallback,

    close(cancelType: BindCancelType) {
      if (phase !== 'open') return;
      dismissQuintaraOAuthCancelled();
      finish({ type: 'cancelled', cancelType });
    },

    /** Called when the screen comes; gives what is to be called when it goes. */
    attach() {
      setQuintaraOAuthWebViewCallbackListener(handleCallback);
      return () => {
        setQuintaraOAuthWebViewCallbackListener(null);
        if (phase === 'processing') screenIsGone = true;
        if (phase === 'open') cancelQuintaraOAuthWebViewSession();
      };
    },
  };
}
