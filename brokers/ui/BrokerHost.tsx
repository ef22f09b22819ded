import { useEffect, useState } from 'react';

import { onBindFlowResult } from '@/quintara-link/bindFlows';
import { useAuthStore } from '@/session/authStore';

import { useBrokerUiStore } from './brokerUiStore';
import { brokerViews } from './brokerViews';
import { onQuintaraBindResult } from './quintaraAttempt';

export function BrokerHostInner() {
  useEffect(() => {
    onBindFlowResult(onQuintaraBindResult);
    return () => onBindFlowResult(null);
  }, []);

  const isAnyOpen = useBrokerUiStore(
    ({ panel, qvBind, revoke, qvUnbind }) => panel.open || qvBind.open || qvUnbind || !!revoke,
  );
  // Once needed, the surfaces stay: they have closing motions to play and links to wait for.
  const [wasAnyOpen, setWasAnyOpen] = useState(false);
  if (isAnyOpen && !wasAnyOpen) setWasAnyOpen(true);
  return wasAnyOpen ? <brokerViews.BrokerSurfaces /> : null;
}

/** Holds the sheet and the dialogs that link and unlink brokers, above all screens. */
export function BrokerHost() {
  const isSignedIn = useAuthStore((state) => Boolean(state.token));
  return isSignedIn ? <BrokerHostInner /> : null;
}
