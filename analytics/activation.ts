import type { EventProperties } from './delivery/collectorClient';
import { VeltaEvent } from './schema';
import type { AuthState } from './session';

interface ActivationConfiguration {
  /** Keeps the mark that this device has reported its activation. */
  store: { get(): Promise<string | null | undefined>; set(mark: string): Promise<void> };
  track(event: string, properties: EventProperties): void;
  getAuthState(): AuthState;
  /** When the person signed up, in milliseconds. */
  getSignupAt?(): number | null | undefined;
}

/** The first successful answer that a signed-in person gets on this device. */
export const ACTIVATION_RULE_V1_CLIENT = 'v1_client';
const DAY_MS = 86_400_000;

let configuration: ActivationConfiguration | undefined;
let checked = false;

export function configureActivationTracking(next: ActivationConfiguration) {
  configuration = next;
  checked = false;
}

export async function maybeTrackActivationComplete(now = Date.now()): Promise<void> {
  if (!configuration || checked) return;
  const { store, track, getAuthState, getSignupAt } = configuration;
  try {
    if (getAuthState() !== 'logged_in') return;
    // Before the wait, so that an answer that comes meanwhile is not reported too.
    checked = true;
    if (await store.get()) return;
    const signupAt = getSignupAt?.();
    track(VeltaEvent.ACTIVATION_COMPLETE, {
      activation_rule: ACTIVATION_RULE_V1_CLIENT,
      is_first_activation: true,
      auth_state: 'logged_in',
      ...(typeof signupAt === 'number'
        ? { days_since_signup: Math.max(0, Math.floor((now - signupAt) / DAY_MS)) }
        : {}),
    });
    await store.set(String(now));
  } catch {
    // The next start of the app checks again.
  }
}
