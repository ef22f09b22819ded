import { router } from 'expo-router';

import type { PostAuthDestination } from './postAuthDestination';
import type { ScreenPresence } from './useScreenPresence';

/** Opens the first signed-in screen in place of all sign-in screens, also from under a page that covers them. */
export function leaveSignIn(destination: PostAuthDestination, screen: ScreenPresence) {
  if (screen.isThere() && !screen.isInFront() && router.canDismiss()) router.dismiss();
  router.replace(destination);
}
