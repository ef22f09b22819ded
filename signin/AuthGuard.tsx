import { Redirect, useSegments } from 'expo-router';
import { type ReactNode, useEffect, useState } from 'react';
import { ActivityIndicator, Pressable, Text, View } from 'react-native';

import { trackAuthGateView } from '@/analytics/trackers';
import { useLocaleStore } from '@/i18n/localeStore';
import { startCopy } from '@/onboarding/startCopy';
import { useAuthStore } from '@/session/authStore';
import { loadOnboarding, useOnboardingStore } from '@/session/onboarding/onboardingStore';
import { StartSpinner } from '@/shell/ui-kit/StartSpinner';
import { useThemeStore } from '@/shell/ui-kit/theme';

/** What a signed-out visitor wanted to see, named by the first route group on the way there. */
function authGateTarget(segments: readonly string[]): string {
  const group = segments.find((segment) => /^\(.*\)$/.test(segment))?.slice(1, -1);
  return group === 'settings' ? 'account' : (group ?? 'unknown');
}

function AuthGate({ target }: { target: string }) {
  useEffect(() => trackAuthGateView({ gate_target: target, entry_point: 'auth_guard' }), [target]);
  return <Redirect href="/(auth)" />;
}

function OnboardingPending({ failed, onRetry }: { failed: boolean; onRetry: () => void }) {
  const locale = useLocaleStore((state) => state.locale);
  return (
    <View className="flex-1 items-center justify-center bg-surface">
      {failed ? (
        <Pressable role="button" onPress={onRetry} className="px-6 py-3 active:opacity-60">
          <Text className="font-geist-semibold text-[16px] text-ink">{startCopy(locale).retry}</Text>
        </Pressable>
      ) : (
        <ActivityIndicator size="small" />
      )}
    </View>
  );
}

/** Shows its content to a signed-in person whose onboarding is done, and leads everybody else where they belong. */
export function WithAuthGuard({ children }: { children: ReactNode }) {
  const userId = useAuthStore((state) => state.userId);
  const token = useAuthStore((state) => state.token);
  const signingOut = useAuthStore((state) => state.signingOut);
  const authHydrated = useAuthStore((state) => state.hydrated);
  const localeHydrated = useLocaleStore((state) => state.hydrated);
  const themeHydrated = useThemeStore((state) => state.hydrated);
  const onboarding = useOnboardingStore();
  const segments: readonly string[] = useSegments();

  // The screens of somebody who signs out stay for a moment after it. That person is not being turned away.
  const [isLeaving, setIsLeaving] = useState(false);
  if (signingOut && !isLeaving) setIsLeaving(true);
  if (!signingOut && token && isLeaving) setIsLeaving(false);

  useEffect(() => {
    if (userId) void loadOnboarding(userId);
  }, [userId]);

  if (!authHydrated || !localeHydrated || !themeHydrated) return <StartSpinner />;
  // The sign-out leads to the sign-in screens itself, once it has cleaned up.
  if (signingOut && !token) return <StartSpinner />;
  if (!token) return isLeaving ? <Redirect href="/(auth)" /> : <AuthGate target={authGateTarget(segments)} />;
  if (userId && (onboarding.userId !== userId || !onboarding.ready)) {
    return <OnboardingPending failed={onboarding.error} onRetry={() => void loadOnboarding(userId)} />;
  }
  const unfinished = onboarding.progress && !onboarding.progress.completed;
  if (unfinished && !segments.includes('onboarding')) return <Redirect href="/onboarding" />;
  return children;
}
