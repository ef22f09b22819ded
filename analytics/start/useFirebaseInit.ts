import { useEffect } from 'react';

import { initFirebaseNative } from '@/analytics/delivery/firebase';
import { initPushNotifications } from '@/notifications/push';
import { useAuthStore } from '@/session/authStore';
import { loadOnboarding, useOnboardingStore } from '@/session/onboarding/onboardingStore';

/** The onboarding asks for the permission itself: only somebody who has had none on this device is asked here. */
async function startPush(userId: string, isSuperseded: () => boolean) {
  await loadOnboarding(userId);
  const { userId: owner, ready, progress } = useOnboardingStore.getState();
  if (isSuperseded() || owner !== userId) return;
  if (ready && (!progress || progress.completed)) await initPushNotifications(!progress);
  else if (progress?.notificationStatus === 'granted') await initPushNotifications(false);
}

/** Starts Firebase, and push notifications once it is known how far the signed-in user has come with the onboarding. */
export function useFirebaseInit() {
  const hydrated = useAuthStore((state) => state.hydrated);
  const userId = useAuthStore((state) => state.userId);
  const completed = useOnboardingStore((state) => (state.userId === userId ? state.progress?.completed : undefined));

  useEffect(() => {
    initFirebaseNative().catch((error: unknown) => console.warn('[firebase] init failed', error));
  }, []);

  useEffect(() => {
    if (!hydrated || !userId) return;
    let isSuperseded = false;
    startPush(userId, () => isSuperseded).catch((error: unknown) => console.warn('[push] init failed', error));
    return () => {
      isSuperseded = true;
    };
  }, [hydrated, userId, completed]);
}
