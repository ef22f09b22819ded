import { Redirect } from 'expo-router';

import { useLocaleStore } from '@/i18n/localeStore';
import { useAuthStore } from '@/session/authStore';
import { saveOnboarding, useOnboardingStore } from '@/session/onboarding/onboardingStore';
import { ActionButton } from '@/shell/ui-kit/ActionButton';
import { PlainScreen } from '@/shell/ui-kit/PlainScreen';
import { WithAuthGuard } from '@/signin/AuthGuard';

import { onboardingCopy } from './onboardingCopy';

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
  return <OnboardingScreen key={userId} userId={userId} />;
}

/** The questionnaire is still to come: one press answers for it. */
function OnboardingScreen({ userId }: { userId: string }) {
  const locale = useLocaleStore((state) => state.locale);
  return (
    <PlainScreen title="Velta AI">
      <ActionButton
        label={onboardingCopy(locale).continue}
        onPress={() => {
          saveOnboarding(userId, { completed: true, promptConsumed: true }).catch((error: unknown) =>
            console.warn('[onboarding] save failed', error),
          );
        }}
      />
    </PlainScreen>
  );
}
