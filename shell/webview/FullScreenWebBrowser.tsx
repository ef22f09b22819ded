import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { onBackPress } from '@/platform/backButton';
import { openLink } from '@/platform/links';
import { WebView, type WebViewHandle } from '@/platform/webView';
import { isProductionApp } from '@/service/appEnv';
import { useLatest } from '@/service/utils/useLatest';

import { BackIcon, CloseIcon } from '../ui-kit/icons';
import { BarButton } from './BarButton';
import {
  decideNavigation,
  mayStayOn,
  NAVIGATION_ORIGIN_WHITELIST,
  openWalletApp,
  type WalletLaunch,
  withoutQuery,
} from './navigationPolicy';
import { LOADER_PROGRESS_THRESHOLD, usePageLoader } from './pageLoader';
import { PageLoaderCover } from './PageLoaderCover';
import { readBridgeMessage } from './webMessages';

type CloseReason = 'button' | 'hardware_back';

interface FullScreenWebBrowserProps {
  /** The start address: http or https. */
  uri: string;
  /** Asked several times for one navigation; absent means that every web address may load. */
  onShouldStartUrl?: (address: string) => boolean;
  /** Gets every message of the page but those about its loading. */
  onWebMessage?: (text: string) => void;
  injectedScriptBeforeContent?: string;
  /** Going back closes the browser, whatever the page's history holds. */
  preferNativeCloseOnBack?: boolean;
  /** "webview-only": the page draws its own navigation. */
  chromeMode?: 'native' | 'webview-only';
  onClose: (reason: CloseReason) => void;
  onLoadEnd?: (address: string) => void;
  onError?: (description: string) => void;
  onHttpError?: (status: number) => void;
}

/** What the scripts inside our partners' pages post when a page stands. */
const PAGE_SHOWN_MESSAGES = ['velta-webview-nav', 'velta-webview-ready', 'velta-webview-layout'];

const isPageShownMessage = (text: string) => PAGE_SHOWN_MESSAGES.some((type) => type === readBridgeMessage(text)?.type);

/** Shows the pages of a brokerage flow and decides, navigation by navigation, what they may open. */
export const FullScreenWebBrowser = (props: FullScreenWebBrowserProps) => <Browser key={props.uri} {...props} />;

function Browser({
  uri,
  onShouldStartUrl,
  onWebMessage,
  injectedScriptBeforeContent,
  preferNativeCloseOnBack = false,
  chromeMode = 'native',
  onClose,
  onLoadEnd,
  onError,
  onHttpError,
}: FullScreenWebBrowserProps) {
  const insets = useSafeAreaInsets();
  const page = useRef<WebViewHandle>(null);
  const lastLoadStart = useRef<string>(undefined);
  const [canGoBack, setCanGoBack] = useState(false);
  const { visible, loader } = usePageLoader();
  useEffect(() => loader.armCap(), [loader]);

  const goBack = (reason: CloseReason) => {
    if (canGoBack && !preferNativeCloseOnBack) page.current?.goBack();
    else onClose(reason);
  };
  const latestGoBack = useLatest(goBack);
  useFocusEffect(
    useCallback(
      () =>
        onBackPress(() => {
          latestGoBack.current('hardware_back');
          return true;
        }),
      [latestGoBack],
    ),
  );

  async function launchWallet({ target, fallbackUrl }: WalletLaunch) {
    if ((await openWalletApp(target)) || !fallbackUrl) return;
    console.log(`[webview-nav] wallet-fallback ${withoutQuery(fallbackUrl)}`);
    page.current?.injectJavaScript(`window.location.href = ${JSON.stringify(fallbackUrl)}; true;`);
  }

  function mayLoad(address: string, isTopFrame: boolean): boolean {
    const decision = decideNavigation(address, isTopFrame, onShouldStartUrl);
    if (decision.log) console.log(decision.log);
    if (decision.kind === 'launch') void launchWallet(decision.launch);
    if (decision.kind === 'refuse') {
      page.current?.stopLoading();
      if (decision.openInSystem) void openLink(decision.openInSystem).catch(() => {});
    }
    return decision.kind === 'allow';
  }

  function guard(address: string) {
    if (mayStayOn(address, onShouldStartUrl)) return;
    console.log(`[webview-nav] block-nav-state ${withoutQuery(address)}`);
    page.current?.stopLoading();
  }

  const showsClose = !preferNativeCloseOnBack && canGoBack;
  return (
    <View
      className="flex-1 bg-white"
      style={{
        paddingTop: insets.top,
        paddingBottom: insets.bottom,
        paddingLeft: insets.left,
        paddingRight: insets.right,
      }}
    >
      {chromeMode === 'native' && (
        <View
          className="h-11 flex-row items-center border-line-strong"
          style={{ borderBottomWidth: StyleSheet.hairlineWidth }}
        >
          <BarButton
            label={showsClose ? '返回上一页' : '返回'}
            icon={<BackIcon size={28} />}
            hitSlop={12}
            onPress={() => goBack('button')}
          />
          {showsClose && (
            <BarButton label="关闭" icon={<CloseIcon size={26} />} hitSlop={12} onPress={() => onClose('button')} />
          )}
        </View>
      )}
      <View className="flex-1">
        <WebView
          ref={page}
          source={{ uri }}
          originWhitelist={NAVIGATION_ORIGIN_WHITELIST}
          injectedJavaScriptBeforeContentLoaded={injectedScriptBeforeContent}
          onShouldStartLoadWithRequest={({ url, isTopFrame }) => mayLoad(url, isTopFrame !== false)}
          onLoadStart={({ nativeEvent }) => {
            guard(nativeEvent.url);
            if (nativeEvent.url === lastLoadStart.current) return;
            lastLoadStart.current = nativeEvent.url;
            loader.show();
            loader.armCap();
          }}
          onLoadProgress={({ nativeEvent }) => {
            if (nativeEvent.progress >= LOADER_PROGRESS_THRESHOLD) loader.requestHide();
          }}
          onNavigationStateChange={(state) => {
            setCanGoBack(state.canGoBack);
            guard(state.url);
            if (!state.loading) loader.requestHide();
          }}
          onLoadEnd={({ nativeEvent }) => {
            loader.requestHide();
            onLoadEnd?.(nativeEvent.url);
          }}
          onError={({ nativeEvent }) => {
            loader.forceHide();
            onError?.(nativeEvent.description || String(nativeEvent.code ?? 'unknown'));
          }}
          onHttpError={({ nativeEvent }) => onHttpError?.(nativeEvent.statusCode)}
          onMessage={({ nativeEvent }) => {
            if (isPageShownMessage(nativeEvent.data)) loader.requestHide();
            else onWebMessage?.(nativeEvent.data);
          }}
          // Links that open a window load here: there is only this one.
          setSupportMultipleWindows={false}
          javaScriptCanOpenWindowsAutomatically
          mixedContentMode="compatibility"
          allowsInlineMediaPlayback
          mediaPlaybackRequiresUserAction={false}
          mediaCapturePermissionGrantType="grantIfSameHostElsePrompt"
          allowsBackForwardNavigationGestures
          paymentRequestEnabled
          javaScriptEnabled
          domStorageEnabled
          sharedCookiesEnabled
          thirdPartyCookiesEnabled
          cacheEnabled
          webviewDebuggingEnabled={!isProductionApp()}
          startInLoadingState={false}
        />
        {visible && <PageLoaderCover />}
      </View>
    </View>
  );
}
