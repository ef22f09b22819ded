import { useNavigation } from 'expo-router';
import { useEffect } from 'react';

import { BarePage, lazyScreen } from '@/shell/ui-kit/lazyScreen';

import { cancelQuintaraOAuthWebViewSession } from '../oauthWebViewSession';
import { cancelQuintaraH5WebViewSession } from './flowSession';

const loadScreens = () => import('./screens');

/** Whoever leaves before the screen's code has come must end the session too, or no other could ever start. */
function LoadingPage({ onLeft }: { onLeft: () => void }) {
  const navigation = useNavigation();
  useEffect(
    () => () => {
      if (!navigation.isFocused()) onLeft();
    },
    [navigation, onLeft],
  );
  return <BarePage />;
}

export const LazyOAuthScreen = lazyScreen(
  async () => (await loadScreens()).QuintaraOAuthWebViewScreen,
  () => <LoadingPage onLeft={cancelQuintaraOAuthWebViewSession} />,
);

export const LazyH5Screen = lazyScreen(
  async () => (await loadScreens()).QuintaraH5Screen,
  () => <LoadingPage onLeft={cancelQuintaraH5WebViewSession} />,
);
