import { router } from 'expo-router';

import { watchUser } from '@/session/authStore';

import { postAuthDestination } from './postAuthDestination';
import type { ScreenPresence } from './useScreenPresence';

/** Opens the first signed-in screen in place of all sign-in screens, also from under a page that covers them. */
export async function leaveSignIn(kind: 'login' | 'register', screen: ScreenPresence) {
  const isSameUser = watchUser();
  const destination = await postAuthDestination(kind);
  if (!isSameUser()) return;
  if (screen.isThere() && !screen.isInFront() && router.canDismiss()) router.dismiss();
  router.replace(destination);
}
