import { useEffect, useState } from 'react';
import { ActivityIndicator, View } from 'react-native';

import { useRetries } from '@/service/utils/useRetries';
import { useAuthStore } from '@/session/authStore';

import {
  resolvePendingPrivacyConsent,
  usePrivacyPolicyConsentStore,
  usePrivacyPolicyConsentUiStore,
} from './consentStore';
import { PrivacyPolicyConsentModal } from './PrivacyPolicyConsentModal';

/** Most answers are known at once. */
const SIGN_AFTER_MS = 400;

function WaitingSign() {
  const [isLate, setIsLate] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsLate(true), SIGN_AFTER_MS);
    return () => clearTimeout(timer);
  }, []);
  if (!isLate) return null;
  return (
    <View pointerEvents="none" className="absolute inset-0 z-50 items-center justify-center">
      <View className="rounded-2xl bg-surface p-5 shadow-lg">
        <ActivityIndicator colorClassName="accent-brand" />
      </View>
    </View>
  );
}

/** Asks for the consent over any screen, while an action waits for it. */
export function PrivacyPolicyConsentHost() {
  const signedIn = useAuthStore((state) => Boolean(state.token));
  const { overlayVisible, isWaiting } = usePrivacyPolicyConsentUiStore();
  const { isUnknown, hydrateUnknown } = usePrivacyPolicyConsentStore();
  useRetries(isUnknown, hydrateUnknown);
  if (!signedIn) return null;
  if (!overlayVisible) return isWaiting && <WaitingSign />;
  return (
    <PrivacyPolicyConsentModal
      visible
      onClose={() => resolvePendingPrivacyConsent(false)}
      onAgreed={() => resolvePendingPrivacyConsent(true)}
    />
  );
}
