import { useEffect } from 'react';

import { goBackOr } from '@/shell/ui-kit/goBack';

/** The sign-in that waits for this callback has read it already; nobody should see its route. */
export function GoogleOAuthCallbackScreen() {
  useEffect(() => goBackOr('/(auth)/account'), []);
  return null;
}
