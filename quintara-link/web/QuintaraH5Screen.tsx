import { useRouter } from 'expo-router';
import { StatusBar } from 'expo-status-bar';
import { useEffect, useEffectEvent, useRef, useState } from 'react';

import { useLocaleStore } from '@/i18n/localeStore';
import { isQuintaraFlowCallbackUrl, parseQuintaraFlowCallbackUrl } from '@/session/deepLinks';
import { useIsScreenFocused } from '@/shell/ui-kit/useIsScreenFocused';
import { FullScreenWebBrowser } from '@/shell/webview/FullScreenWebBrowser';
import { withoutQuery } from '@/shell/webview/navigationPolicy';

import { prewarmWebViewCameraPermission } from './cameraPermission';
import {
  buildQuintaraFlowReturnUrl,
  cancelQuintaraH5WebViewSession,
  leaveQuintaraH5Screen,
  type QuintaraH5SessionResult,
  resolveQuintaraH5WebViewSession,
} from './flowSession';
import { parseQuintaraFlowOpenUrlMessage, parseQuintaraFlowWebMessage } from './pageMessages';
import { usePageParams } from './pageParams';
import { buildQuintaraH5Inject } from './pageScripts';

function resultOfCallback(url: string): QuintaraH5SessionResult {
  const callback = parseQuintaraFlowCallbackUrl(url);
  if (!callback) return { type: 'error', message: 'QUINTARA_FLOW_CALLBACK_INVALID' };
  if (callback.status === 'cancelled') return { type: 'cancelled' };
  if (callback.status === 'error') return { type: 'error', message: callback.message || 'QUINTARA_FLOW_FAILED' };
  return { type: 'completed', target: callback.target ?? '' };
}

/** Shows the brokerage's pages for a deposit or for opening an account. */
export function QuintaraH5Screen() {
  const router = useRouter();
  const locale = useLocaleStore((state) => state.locale);
  const { startUrl, target: askedTarget } = usePageParams();
  const target = askedTarget === 'deposit' ? 'deposit' : 'account-opening';
  const [script] = useState(buildQuintaraH5Inject);
  const settled = useRef(false);
  const isFocused = useIsScreenFocused();

  function finish(result: QuintaraH5SessionResult) {
    if (settled.current) return;
    settled.current = true;
    resolveQuintaraH5WebViewSession(result);
    if (isFocused) leaveQuintaraH5Screen(router);
  }

  // A flow can end under a page that it has opened. Leaving then would close that page, and this one never.
  const onUncovered = useEffectEvent(() => {
    if (settled.current) leaveQuintaraH5Screen(router);
  });
  useEffect(() => {
    if (isFocused) onUncovered();
  }, [isFocused]);

  const onOpen = useEffectEvent(() => {
    if (!startUrl) finish({ type: 'error', message: 'QUINTARA_FLOW_URL_INVALID' });
    void prewarmWebViewCameraPermission();
  });
  useEffect(() => {
    onOpen();
    return () => {
      if (!settled.current) cancelQuintaraH5WebViewSession();
    };
  }, []);

  function mayLoad(address: string): boolean {
    const returnPrefix = withoutQuery(buildQuintaraFlowReturnUrl(target, locale));
    if (isQuintaraFlowCallbackUrl(address)) finish(resultOfCallback(address));
    else if (address.startsWith(returnPrefix)) finish({ type: 'completed', target });
    else return true;
    return false;
  }

  function onWebMessage(text: string) {
    const page = parseQuintaraFlowOpenUrlMessage(text);
    if (page) return router.push({ pathname: '/browser-page', params: { url: encodeURIComponent(page) } });
    const callback = parseQuintaraFlowWebMessage(text);
    if (callback) finish(resultOfCallback(callback));
  }

  if (!startUrl) return null;
  return (
    <>
      <StatusBar style="dark" />
      <FullScreenWebBrowser
        uri={startUrl}
        chromeMode={target === 'deposit' ? 'native' : 'webview-only'}
        injectedScriptBeforeContent={script}
        onShouldStartUrl={mayLoad}
        onWebMessage={onWebMessage}
        onClose={() => finish({ type: 'cancelled' })}
      />
    </>
  );
}
