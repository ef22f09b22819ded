/** What a sign-out resets, in this order. Whoever owns such a state registers its reset when its module loads. */
export const LOGOUT_STEPS = [
  'notificationEvents',
  'notificationCursor',
  'chatSessions',
  'chatStores',
  'homeRefresh',
  'historyCache',
  'oauthPending',
  'codeCooldown',
  'quintaraLink',
  'quintaraReturnTarget',
  'consentRequest',
  'consentStatus',
  'proSettings',
  'chatGray',
  'attachmentDrafts',
] as const;

type LogoutStep = (typeof LOGOUT_STEPS)[number];
/** Gets the id of the user who leaves; null when nobody was signed in. */
type LogoutReset = (userId: string | null) => void | Promise<unknown>;

const resets = new Map<LogoutStep, LogoutReset>();

export function registerLogoutStep(step: LogoutStep, reset: LogoutReset) {
  resets.set(step, reset);
}

/** Runs in one go: no step is awaited, so that no other event sees half of the old user's state. */
export function resetSessionOnLogout(userId: string | null) {
  for (const step of LOGOUT_STEPS) {
    if (step === 'notificationCursor' && !userId) continue;
    const failed = (error: unknown) => console.warn(`[signOut] reset of ${step} failed`, error);
    try {
      void Promise.resolve(resets.get(step)?.(userId)).catch(failed);
    } catch (error) {
      failed(error);
    }
  }
}
