import { useRetries } from '@/service/utils/useRetries';
import { useAuthStore } from '@/session/authStore';

import {
  resolvePendingPrivacyConsent,
  usePrivacyPolicyConsentStore,
  usePrivacyPolicyConsentUiStore,
} from './consentStore';
import { PrivacyPolicyConsentModal } from './PrivacyPolicyConsentModal';

/** Asks for the consent over any screen, while an action waits for it. */
export function PrivacyPolicyConsentHost() {
  const signedIn = useAuthStore((state) => Boolean(state.token));
  const overlayVisible = usePrivacyPolicyConsentUiStore((state) => state.overlayVisible);
  const { isUnknown, hydrateUnknown } = usePrivacyPolicyConsentStore();
  useRetries(isUnknown, hydrateUnknown);
  if (!signedIn || !overlayVisible) return null;
  return (
    <PrivacyPolicyConsentModal
      visible
      onClose={() => resolvePendingPrivacyConsent(false)}
      onAgreed={() => resolvePendingPrivacyConsent(true)}
    />
  );
}
