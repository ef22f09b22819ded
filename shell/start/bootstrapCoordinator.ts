import { useEffect, useRef } from 'react';
import { AppState } from 'react-native';

import { syncPushRegistration } from '@/notifications/push';
import { useAppSettingStore } from '@/service/appSettings';
import { getIsOnline, subscribeWhenReachable } from '@/service/network';
import { useAuthStore } from '@/session/authStore';
import { repeatEndedSessions } from '@/session/endedSessions';
import { useUserProfileStore } from '@/session/profileStore';
import { refreshAuthTokenIfNeeded } from '@/session/tokenRefresh';
import { usePrivacyPolicyConsentStore } from '@/shell/consent/consentStore';
import { askAgainForOnboarding } from '@/signin/postAuthDestination';

/** The person's consent and profile are brought up to date once in the life of the app. */
interface ProfileSync {
  done: boolean;
  running: boolean;
}

const logFailure = (what: string) => (error: unknown) => console.warn(`[bootstrap] ${what} failed`, error);

function syncSettingsAndToken() {
  const { hydrated, token } = useAuthStore.getState();
  if (!hydrated || !getIsOnline()) return;
  repeatEndedSessions().catch(logFailure('sign-out'));
  syncPushRegistration().catch(logFailure('push registration'));
  const { loaded, fetchSettings } = useAppSettingStore.getState();
  if (!loaded) fetchSettings().catch(logFailure('settings sync'));
  if (token) refreshAuthTokenIfNeeded().catch(logFailure('token refresh'));
}

async function syncProfile(sync: ProfileSync, isArmed: () => boolean) {
  if (!useAuthStore.getState().hydrated || !getIsOnline() || sync.done || sync.running) return;
  sync.running = true;
  try {
    const settingsLoaded = await useAppSettingStore.getState().fetchSettings();
    if (!isArmed() || !settingsLoaded) return;
    const { token, userId } = useAuthStore.getState();
    if (!token || !userId) return;
    void usePrivacyPolicyConsentStore.getState().hydrate(userId);
    askAgainForOnboarding(userId).catch(logFailure('onboarding'));
    await useUserProfileStore.getState().refresh(userId);
    if (isArmed()) sync.done = true;
  } catch (error) {
    logFailure('cold start profile sync')(error);
  } finally {
    sync.running = false;
  }
}

function armCoordinator(sync: ProfileSync): () => void {
  let armed = true;
  const unsubscribe = subscribeWhenReachable(() => {
    if (!armed) return;
    syncSettingsAndToken();
    void syncProfile(sync, () => armed);
  });
  const appState = AppState.addEventListener('change', (state) => {
    if (armed && state === 'active') syncSettingsAndToken();
  });
  return () => {
    armed = false;
    unsubscribe();
    appState.remove();
  };
}

/** Keeps settings, token and profile fresh: when the network comes, and when the person comes back. */
export function useBootstrapCoordinator() {
  const hydrated = useAuthStore((state) => state.hydrated);
  const profileSync = useRef<ProfileSync>({ done: false, running: false });
  // Armed anew when the start has found out who is signed in.
  useEffect(() => armCoordinator(profileSync.current), [hydrated]);
}
