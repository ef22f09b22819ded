import { Redirect, router, useFocusEffect } from 'expo-router';
import { StatusBar } from 'expo-status-bar';

import { useLocaleStore } from '@/i18n/localeStore';
import { useAuthStore } from '@/session/authStore';
import { StartSpinner } from '@/shell/ui-kit/StartSpinner';
import { useThemeStore } from '@/shell/ui-kit/theme';
import { WithAuthGuard } from '@/signin/AuthGuard';

const returnHome = () => router.dismissTo('/(tabs)/home');

/** A link can arrive while the app runs: a redirect would then put a second home over the first. */
function ReturnHome() {
  useFocusEffect(returnHome);
  return null;
}

/** The first screen of every start, and of most links from outside. */
export function Index() {
  const authReady = useAuthStore((state) => state.hydrated);
  const signedIn = useAuthStore((state) => Boolean(state.token));
  const localeReady = useLocaleStore((state) => state.hydrated);
  const themeReady = useThemeStore((state) => state.hydrated);

  if (!authReady || !localeReady || !themeReady) {
    return (
      <>
        <StatusBar style="dark" />
        <StartSpinner />
      </>
    );
  }
  if (!signedIn) return <Redirect href="/(auth)" />;
  return (
    <WithAuthGuard>
      <ReturnHome />
    </WithAuthGuard>
  );
}
