import { type Href, Redirect, router, useFocusEffect } from 'expo-router';
import { StatusBar } from 'expo-status-bar';
import { useCallback, useState } from 'react';

import { useLocaleStore } from '@/i18n/localeStore';
import { useAuthStore } from '@/session/authStore';
import { useOnboardingStore } from '@/session/onboarding/onboardingStore';
import { StartSpinner } from '@/shell/ui-kit/StartSpinner';
import { useThemeStore } from '@/shell/ui-kit/theme';
import { WithAuthGuard } from '@/signin/AuthGuard';

/** A link can arrive while the app runs: a redirect would then put a second copy of a screen over the first. */
function ReturnTo({ href }: { href: Href }) {
  useFocusEffect(useCallback(() => router.dismissTo(href), [href]));
  return null;
}

/** The first screen of every start, and of most links from outside. */
export function Index() {
  const authReady = useAuthStore((state) => state.hydrated);
  const signedIn = useAuthStore((state) => Boolean(state.token));
  const localeReady = useLocaleStore((state) => state.hydrated);
  const themeReady = useThemeStore((state) => state.hydrated);
  // Known this early only when a link has interrupted it; at a cold start the guard finds out.
  const [wasOnboarding] = useState(() => useOnboardingStore.getState().progress?.completed === false);

  if (!authReady || !localeReady || !themeReady) {
    return (
      <>
        <StatusBar style="dark" />
        <StartSpinner />
      </>
    );
  }
  if (!signedIn) return <Redirect href="/(auth)" />;
  if (wasOnboarding) return <ReturnTo href="/onboarding" />;
  return (
    <WithAuthGuard>
      <ReturnTo href="/(tabs)/home" />
    </WithAuthGuard>
  );
}
