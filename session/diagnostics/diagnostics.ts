import type { SeverityLevel } from '@sentry/react-native';

import { withoutQueryValues } from '@/service/withoutQueryValues';

import { getAuthCredentials } from '../credentials';
import { hadStoredAuth, loadLastKnownUserId } from '../storage/installSession';

// Loaded at first use: the crash-reporting client needs the phone's runtime, which the callers' tests don't have.
const crashReports = () => (require('@/platform/crashClient') as typeof import('@/platform/crashClient')).crashClient;

/** A call that the service answered with an error. */
export class ApiError extends Error {
  override name = 'ApiError';
}

interface ReportScope {
  userId?: string | null;
  tags?: Record<string, string>;
  fingerprint?: string[];
}

/** Sends an error to crash reporting. Reporting never fails its caller. */
export function log2sentry(
  thrown: unknown,
  level: SeverityLevel = 'error',
  details?: Record<string, unknown>,
  { userId, tags, fingerprint }: ReportScope = {},
) {
  const id = userId?.trim();
  try {
    const client = crashReports();
    const error = withoutQueryValues(thrown);
    const extra = withoutQueryValues(details);
    if (!id && !tags && !fingerprint) {
      client.captureException(error, { level, extra });
      return;
    }
    client.withScope((scope) => {
      if (id) scope.setUser({ id });
      scope.setLevel(level);
      Object.entries(tags ?? {}).forEach(([name, value]) => scope.setTag(name, value));
      if (fingerprint) scope.setFingerprint(fingerprint);
      Object.entries(extra ?? {}).forEach(([name, value]) => scope.setExtra(name, value));
      client.captureException(error);
    });
  } catch (failure) {
    console.warn('[crashReports] report failed', failure);
  }
}

/** Tells secrets apart in a report without giving them away. */
export const fingerprintOf = (secret: string | null | undefined) =>
  secret?.trim() ? `${secret.length}:${secret.slice(-4)}` : 'none';

const CONSOLE_ONLY_EVENTS = [
  'unauthorized_without_auth_header',
  'refresh_device_unrecorded',
  'install_session_unknown',
  'cold_start_read_failed',
  'cold_start_empty_but_had_auth',
];
/** At a cold start nobody is in memory yet: the local markers tell whose session it was. */
const COLD_START_EVENTS = [
  'cold_start_read_failed',
  'cold_start_read_giveup',
  'cold_start_read_giveup_suppressed',
  'cold_start_empty_but_had_auth',
  'install_session_stale',
];

interface AuthSessionEventOptions {
  level?: SeverityLevel;
  tags?: Record<string, string>;
  fingerprintExtra?: string[];
}

/** Names a moment in which the sign-in state went wrong. Returns at once; the report follows. */
export function reportAuthSessionEvent(
  event: string,
  extra: Record<string, unknown> = {},
  options: AuthSessionEventOptions = {},
) {
  const { token, userId } = getAuthCredentials();
  const payload = {
    event,
    hasToken: Boolean(token),
    hasUserId: Boolean(userId),
    tokenFp: fingerprintOf(token?.trim()),
    ...(userId ? { userId } : {}),
    ...extra,
  };
  if (CONSOLE_ONLY_EVENTS.includes(event)) void writeToConsole(event, payload, userId);
  else void sendEvent(event, payload, userId, options);
}

async function writeToConsole(event: string, payload: Record<string, unknown>, userId: string | null) {
  if (COLD_START_EVENTS.includes(event) && !userId) {
    const [lastKnownUserId, hadAuth] = await Promise.all([loadLastKnownUserId(), hadStoredAuth()]);
    payload = { ...payload, lastKnownUserId, hadStoredAuth: hadAuth };
  }
  console.log(`[auth-session] ${event}`, payload);
}

async function sendEvent(
  event: string,
  payload: Record<string, unknown>,
  userId: string | null,
  { level = 'warning', tags, fingerprintExtra = [] }: AuthSessionEventOptions,
) {
  let reportedUser = userId;
  if (COLD_START_EVENTS.includes(event) || !userId) {
    const [lastKnownUserId, hadAuth] = await Promise.all([loadLastKnownUserId(), hadStoredAuth()]);
    reportedUser ||= lastKnownUserId;
    if (lastKnownUserId) payload = { ...payload, lastKnownUserId };
    if (hadAuth !== null && !('hadStoredAuth' in payload)) payload = { ...payload, hadStoredAuth: hadAuth };
  }
  log2sentry(new Error(`[auth-session] ${event}`), level, payload, {
    userId: reportedUser,
    tags: { authSessionEvent: event, ...tags },
    fingerprint: ['auth-session', event, ...fingerprintExtra],
  });
}

let unauthorizedWithoutHeaderReported = false;

export function reportUnauthorizedWithoutAuthHeaderOnce(extra: Record<string, unknown>) {
  if (unauthorizedWithoutHeaderReported) return;
  unauthorizedWithoutHeaderReported = true;
  reportAuthSessionEvent('unauthorized_without_auth_header', extra);
}

const SECRET_HEADERS = ['authorization', 'signature', 'cookie', 'x-auth-token'];

/** A copy of the headers that may stand in a log or report. */
export function describeHeadersForDiagnostics(headers: Record<string, string>): Record<string, string> {
  const described = Object.entries(headers).map(([name, value]) => {
    if (!SECRET_HEADERS.includes(name.toLowerCase())) return [name, value];
    return [name, value ? `present(${fingerprintOf(value.trim())})` : 'empty'];
  });
  return { ...Object.fromEntries(described), __headerKeys: Object.keys(headers).sort().join(',') };
}
