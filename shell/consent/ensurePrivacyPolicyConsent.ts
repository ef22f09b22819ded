import { useAuthStore } from '@/session/authStore';

import { isPrivacyPolicyAgreed, requestPrivacyPolicyConsent, usePrivacyPolicyConsentStore } from './consentStore';

export { isPrivacyPolicyAgreed } from './consentStore';

/** Awaited before a conversation starts or opens. False: drop the action, without a message. */
export async function ensurePrivacyPolicyConsent(): Promise<boolean> {
  const { userId, token } = useAuthStore.getState();
  if (!userId || !token) return false;
  await usePrivacyPolicyConsentStore.getState().hydrate(userId);
  const now = useAuthStore.getState();
  if (!now.token || now.userId !== userId) return false;
  return isPrivacyPolicyAgreed() || requestPrivacyPolicyConsent();
}
