import { useAuthStore } from '@/session/authStore';
import type { OnboardingProgress } from '@/session/onboarding/onboardingModel';
import { saveOnboarding, useOnboardingStore } from '@/session/onboarding/onboardingStore';

type OnboardingRecord = { userId: string | null; progress: OnboardingProgress | null };

const pendingProgress = ({ userId, progress }: OnboardingRecord, signedInId: string | null) =>
  signedInId && userId === signedInId && progress?.completed && !progress.promptConsumed ? progress : null;

/** The answers of a person who has finished onboarding and is still offered the first prompts; otherwise null. */
export function usePendingFirstPrompt(): OnboardingProgress | null {
  const userId = useAuthStore((state) => state.userId);
  return useOnboardingStore((state) => pendingProgress(state, userId));
}

/** Ends the offer for good, if it stands. `occasion` names the step in the log. */
export function endFirstPromptOffer(occasion: string) {
  const { userId } = useAuthStore.getState();
  if (!userId || !pendingProgress(useOnboardingStore.getState(), userId)) return;
  saveOnboarding(userId, { promptConsumed: true }).catch((error: unknown) =>
    console.warn(`[onboarding] ${occasion} failed`, error),
  );
}

export const dismissFirstPrompt = () => endFirstPromptOffer('dismiss prompt');
