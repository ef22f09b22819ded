import { hasCompletedOnboardingOnServer } from '@/onboarding/questionService';
import { useAuthStore } from '@/session/authStore';
import {
  beginOnboarding,
  loadOnboarding,
  markOnboardingCompletedFromServer,
  useOnboardingStore,
} from '@/session/onboarding/onboardingStore';

export type PostAuthDestination = '/(auth)' | '/onboarding' | '/(tabs)/home';

/** Where a person goes on after signing in or registering. */
export async function postAuthDestination(kind: 'register' | 'login'): Promise<PostAuthDestination> {
  const { userId } = useAuthStore.getState();
  if (!userId) return '/(auth)';

  if (kind === 'register') {
    const { userId: owner, progress } = useOnboardingStore.getState();
    if (owner !== userId || !progress) await beginOnboarding(userId);
    return '/onboarding';
  }

  await loadOnboarding(userId);
  const { ready, progress } = useOnboardingStore.getState();
  if (!ready) return '/onboarding';
  if (progress) return progress.completed ? '/(tabs)/home' : '/onboarding';
  try {
    // Answered on another device, or before the app was installed anew.
    if (await hasCompletedOnboardingOnServer(userId)) {
      await markOnboardingCompletedFromServer(userId);
      return '/(tabs)/home';
    }
  } catch {
    // Then the questions are asked again.
  }
  await beginOnboarding(userId);
  return '/onboarding';
}
