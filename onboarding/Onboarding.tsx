import { Redirect } from 'expo-router';

import { useAuthStore } from '@/session/authStore';
import { useOnboardingStore } from '@/session/onboarding/onboardingStore';
import { WithAuthGuard } from '@/signin/AuthGuard';

import { OnboardingScreen } from './OnboardingScreen';

export const Onboarding = () => (
  <WithAuthGuard>
    <OnboardingRoute />
  </WithAuthGuard>
);

function OnboardingRoute() {
  const signedInUser = useAuthStore((state) => state.userId);
  const { userId, progress } = useOnboardingStore();
  if (!userId || userId !== signedInUser) return null;
  if (!progress || progress.completed) return <Redirect href="/(tabs)/home" />;
  return <OnboardingScreen key={userId} userId={userId} progress={progress} />;
}
