import { useLayoutEffect } from 'react';

import { goBackOr } from './goBack';

/** The sign-in that waits for this callback has read it already; nobody should see its route. */
export function GoogleOAuthCallbackScreen() {
  useLayoutEffect(() => goBackOr('/(auth)/account'), []);
  return null;
}
