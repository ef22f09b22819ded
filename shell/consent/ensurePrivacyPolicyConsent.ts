import { useAuthStore } from '@/session/authStore';

import {
  isPrivacyPolicyAgreed,
  requestPrivacyPolicyConsent,
  usePrivacyPolicyConsentStore,
  usePrivacyPolicyConsentUiStore,
} from './consentStore';

export { isPrivacyPolicyAgreed } from './consentStore';

/** Awaited before a conversation starts or opens. False: drop the action, without a message. */
export async function ensurePrivacyPolicyConsent(): Promise<boolean> {
  const { userId, token } = useAuthStore.getState();
  if (!userId || !token) return false;
  usePrivacyPolicyConsentUiStore.setState({ isWaiting: true });
  await usePrivacyPolicyConsentStore.getState().hydrate(userId);
  usePrivacyPolicyConsentUiStore.setState({ isWaiting: false });
  const now = useAuthStore.getState();
  if (!now.token || now.userId !== userId) return false;
  return isPrivacyPolicyAgreed() || requestPrivacyPolicyConsent();
}
