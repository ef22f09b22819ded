import { router } from 'expo-router';

import { watchUser } from '@/session/authStore';
import { watchAccountChanges, watchSignIns } from '@/session/signInAttempt';

import { postAuthDestination } from './postAuthDestination';
import type { ScreenPresence } from './useScreenPresence';

/** Opens the first signed-in screen in place of all sign-in screens, also from under a page that covers them. */
export async function leaveSignIn(kind: 'login' | 'register', screen: ScreenPresence) {
  const isSameUser = watchUser();
  const hasBegunAnew = watchSignIns();
  const hasTypedAnother = watchAccountChanges();
  const destination = await postAuthDestination(kind);
  // Who has gone back meanwhile is on the way into another account.
  if (!isSameUser() || hasBegunAnew() || (!screen.isThere() && hasTypedAnother())) return;
  if (screen.isThere() && !screen.isInFront() && router.canDismiss()) router.dismiss();
  router.replace(destination);
}
