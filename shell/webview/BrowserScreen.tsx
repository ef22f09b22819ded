import '@/i18n/translator';

import { Stack, useRoute } from 'expo-router';
import { useEffect, useState } from 'react';
import { Share, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useTranslation } from '@/i18n/useTranslation';
import { openLink } from '@/platform/links';
import { WebView } from '@/platform/webView';
import { isProductionApp } from '@/service/appEnv';
import { localServiceOrigin } from '@/service/buildSettings';
import { goBackOr } from '@/shell/ui-kit/goBack';

import { ActionButton } from '../ui-kit/ActionButton';
import { BackIcon, CloseIcon } from '../ui-kit/icons';
import { BarButton, type BarButtonProps } from './BarButton';
import { CloudOfflineIcon, ShareIcon, ShieldIcon } from './icons';
import { isNonNavigationalSchemeUrl } from './navigationPolicy';
import { LOADER_PROGRESS_THRESHOLD, usePageLoader } from './pageLoader';
import { PageLoaderCover } from './PageLoaderCover';
import { isPlainHttp, isWebAddress, parseAllowedWebUrl } from './webAddress';
import { isQuintaraCloseScreenMessage } from './webMessages';

export { parseAllowedWebUrl } from './webAddress';

type PageProblem = 'insecure' | 'failed';

interface BrowserScreenProps {
  presentation: 'page' | 'modal';
  allowShare?: boolean;
}

/** Pages made for desktops would be drawn tiny. */
const VIEWPORT_SCRIPT = `(function () {
  try {
    if (!document.head) return;
    var meta = document.querySelector('meta[name="viewport"]');
    if (meta && (meta.content || '').indexOf('width=device-width') >= 0) return;
    if (!meta) {
      meta = document.createElement('meta');
      meta.name = 'viewport';
      document.head.appendChild(meta);
    }
    meta.content = 'width=device-width, initial-scale=1, viewport-fit=cover';
  } catch (error) {}
})();
true;`;

const TRANSPORT_SECURITY_CODE = -1022;
const TRANSPORT_SECURITY_TEXT = /App Transport Security|secure connection|requires the use of a secure/i;

const problemOfLoadError = (code: number, description = ''): PageProblem =>
  code === TRANSPORT_SECURITY_CODE || TRANSPORT_SECURITY_TEXT.test(description) ? 'insecure' : 'failed';

const leave = () => goBackOr('/');

/** Shows the web page that the route names, under the app's own header. */
export function BrowserScreen({ presentation, allowShare = true }: BrowserScreenProps) {
  // Taken from the route itself: the router's hook for parameters decodes them once more than they are encoded.
  const { url } = (useRoute().params ?? {}) as { url?: unknown };
  const address = parseAllowedWebUrl(Array.isArray(url) ? url[0] : url);

  useEffect(() => {
    if (!address) leave();
  }, [address]);

  if (!address) return null;
  return (
    <>
      <Stack.Screen
        options={{
          title: '',
          headerBackVisible: false,
          headerShadowVisible: false,
          headerStyle: { backgroundColor: '#ffffff' },
          headerTintColor: '#000000',
          headerLeft: () =>
            presentation === 'page' ? (
              <HeaderButton label="返回" icon={<BackIcon size={28} />} onPress={leave} />
            ) : (
              <HeaderButton label="关闭" icon={<CloseIcon size={28} />} onPress={leave} />
            ),
          headerRight: allowShare
            ? () => <HeaderButton label="分享" icon={<ShareIcon size={26} />} onPress={() => void share(address)} />
            : undefined,
        }}
      />
      <BrowserPage key={address} address={address} />
    </>
  );
}

async function share(address: string) {
  try {
    await Share.share({ message: address });
  } catch {
    // Closing the share sheet counts as a failure on some systems.
  }
}

const HeaderButton = (button: Pick<BarButtonProps, 'label' | 'icon' | 'onPress'>) => (
  <BarButton {...button} hitSlop={8} className="mx-1" />
);

function BrowserPage({ address }: { address: string }) {
  const insets = useSafeAreaInsets();
  // With the address that the system's browser is to open in its place.
  const [refusal, setRefusal] = useState(isPlainHttp(address) ? { problem: 'insecure' as PageProblem, address } : null);
  return (
    <View
      className="flex-1 bg-white"
      style={{ paddingBottom: insets.bottom, paddingLeft: insets.left, paddingRight: insets.right }}
    >
      {refusal ? (
        <ProblemNotice {...refusal} onRetry={() => setRefusal(null)} />
      ) : (
        <LoadingPage
          address={address}
          onProblem={(problem, refused = address) => setRefusal({ problem, address: refused })}
        />
      )}
    </View>
  );
}

/**
 * E-mail and phone links go to the system, which lets the person decide. So do pressed links to plain http, which
 * Android refuses to every build but that for the local service.
 */
function mayLoad(address: string, isPressed: boolean) {
  const isRefused = isPressed && isPlainHttp(address) && !localServiceOrigin();
  if (isRefused || /^(?:mailto|tel):/i.test(address)) void openLink(address).catch(() => {});
  return !isRefused && (isWebAddress(address) || isNonNavigationalSchemeUrl(address));
}

interface LoadingPageProps {
  address: string;
  /** With the address behind a link or redirect that only the system's browser can open. */
  onProblem: (problem: PageProblem, refused?: string) => void;
}

function LoadingPage({ address, onProblem }: LoadingPageProps) {
  const { visible, loader } = usePageLoader();
  useEffect(() => loader.armCap(), [loader]);
  return (
    <View className="flex-1">
      <WebView
        source={{ uri: address }}
        // The library would hand each address that is not listed to the system, so that a page could start any app.
        originWhitelist={['*']}
        onShouldStartLoadWithRequest={({ url, navigationType }) => mayLoad(url, navigationType === 'click')}
        setSupportMultipleWindows={false}
        injectedJavaScriptBeforeContentLoaded={VIEWPORT_SCRIPT}
        injectedJavaScript={VIEWPORT_SCRIPT}
        scalesPageToFit
        webviewDebuggingEnabled={!isProductionApp()}
        onLoadProgress={({ nativeEvent }) => {
          if (nativeEvent.progress >= LOADER_PROGRESS_THRESHOLD) loader.requestHide();
        }}
        onLoadEnd={loader.requestHide}
        onNavigationStateChange={({ loading }) => {
          if (!loading) loader.requestHide();
        }}
        onError={({ nativeEvent: { code, description, url } }) =>
          onProblem(problemOfLoadError(code, description), isPlainHttp(url) ? url : undefined)
        }
        onHttpError={({ nativeEvent }) => {
          if (nativeEvent.statusCode >= 400) onProblem('failed');
        }}
        onMessage={({ nativeEvent }) => {
          if (isQuintaraCloseScreenMessage(nativeEvent.data)) leave();
        }}
      />
      {visible && <PageLoaderCover />}
    </View>
  );
}

interface ProblemNoticeProps {
  problem: PageProblem;
  address: string;
  onRetry: () => void;
}

function ProblemNotice({ problem, address, onRetry }: ProblemNoticeProps) {
  const { t } = useTranslation('velta-auth');
  const Icon = problem === 'insecure' ? ShieldIcon : CloudOfflineIcon;
  return (
    <View className="flex-1 items-center justify-center px-8 pb-16">
      <View className="mb-6 h-20 w-20 items-center justify-center rounded-full bg-sunken">
        <Icon size={36} color="#636366" />
      </View>
      <Text role="heading" className="text-center font-geist-semibold text-[19px] leading-[26px] text-ink">
        {t(`velta-native-browser-${problem}-title`)}
      </Text>
      <Text className="mt-2.5 max-w-80 text-center font-geist text-[15px] leading-[22px] text-ink-soft">
        {t(`velta-native-browser-${problem}-desc`)}
      </Text>
      <View className="mt-8 w-full max-w-72 gap-3">
        <ActionButton
          label={t('velta-native-browser-open-external')}
          onPress={() => void openLink(address).catch(() => {})}
        />
        {problem === 'failed' && <ActionButton quiet label={t('velta-native-browser-retry')} onPress={onRetry} />}
      </View>
    </View>
  );
}

export const BrowserModalScreen = () => <BrowserScreen presentation="modal" />;
export const BrowserPageScreen = () => <BrowserScreen presentation="page" allowShare={false} />;
