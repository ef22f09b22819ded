import { useEffect } from 'react';
import { AppState } from 'react-native';

import { runAfterTransitions } from '@/platform/interactions';
import { updates } from '@/platform/updates';
import { isWithin } from '@/service/utils/isWithin';
import { runSilentOtaFetch } from '@/settings/otaUpdates';

const MIN_INTERVAL_MS = 30 * 60_000;
const DELAY_AFTER_RETURN_MS = 3000;

/** Runs the task a little after the person's return, once nothing moves any more. Call the result to give up. */
function scheduleAfterReturn(task: () => void): () => void {
  let giveUp: () => void;
  const timer = setTimeout(() => (giveUp = runAfterTransitions(task)), DELAY_AFTER_RETURN_MS);
  giveUp = () => clearTimeout(timer);
  return () => giveUp();
}

/** Downloads newer code after a stay in the background; the next start uses it. */
export function armSilentUpdate(): () => void {
  if (!updates.isEnabled()) return () => {};
  let previousState = AppState.currentState;
  let wasBackgrounded = false;
  let lastRunAt = Date.now();
  let cancelPending = () => {};

  const subscription = AppState.addEventListener('change', (state) => {
    const cameBack = state === 'active' && (previousState === 'background' || previousState === 'inactive');
    previousState = state;
    if (state === 'background') {
      wasBackgrounded = true;
      cancelPending();
      return;
    }
    if (!cameBack || !wasBackgrounded || isWithin(lastRunAt, MIN_INTERVAL_MS)) return;
    cancelPending();
    cancelPending = scheduleAfterReturn(() => {
      void runSilentOtaFetch().finally(() => (lastRunAt = Date.now()));
    });
  });

  return () => {
    cancelPending();
    subscription.remove();
  };
}

export function useSilentOtaUpdate() {
  useEffect(armSilentUpdate, []);
}
