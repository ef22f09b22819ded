import { getLastSentDeviceId } from '@/service/deviceId';
import type { AuthRefreshResult } from '@/service/refreshGate';
import { type CollectedRejections, readCollectedRejections } from '@/service/unauthorized';
import { reportedAddress } from '@/service/withoutQueryValues';

import { getAuthCredentials } from '../credentials';
import { loadTokenDeviceId, loadTokenIssuedAt } from '../storage/secureSession';
import { fingerprintOf } from './diagnostics';

const DAY_MS = 86_400_000;
const AFTER_REFRESH_MS = 60_000;
const TOKEN_EXPIRED_DAYS = 90;
const SAMPLED_REJECTIONS = 5;

export type LogoutKind = 'device-drift' | 'after-refresh' | 'token-expired' | 'other-device' | 'unknown';

/** Describes a sign-out that the person did not ask for. */
export interface LogoutDiagnostics {
  logoutKind: LogoutKind;
  userId: string | null;
  tokenAgeDays: number | null;
  tokenDeviceFp: string;
  currentDeviceFp: string;
  deviceIdMatches: boolean;
  rejectedRequestCount: number;
  rejectedSample: string[];
  serverMessage: string | null;
  errorCode: unknown;
  msSinceFirstRejection: number | null;
  lastRefreshResult: AuthRefreshResult | null;
  msSinceLastRefresh: number | null;
}

interface LogoutSigns {
  tokenDevice: string | null;
  currentDevice: string | null;
  tokenAgeDays: number | null;
  serverMessage: string | null;
  lastRefresh: CollectedRejections['lastRefresh'];
  now: number;
}

/** The likely cause; the first rule that fits decides. */
export function classifyLogout(signs: LogoutSigns): LogoutKind {
  const { tokenDevice, currentDevice, tokenAgeDays, serverMessage, lastRefresh, now } = signs;
  if (tokenDevice && currentDevice && tokenDevice !== currentDevice) return 'device-drift';
  if (lastRefresh?.result === 'refreshed' && now - lastRefresh.at < AFTER_REFRESH_MS) return 'after-refresh';
  if (tokenAgeDays !== null && tokenAgeDays >= TOKEN_EXPIRED_DAYS) return 'token-expired';
  const refusedDevice = /not in whitelist|blacklist/i.test(serverMessage ?? '');
  return tokenDevice && currentDevice && refusedDevice ? 'other-device' : 'unknown';
}

export async function collectLogoutDiagnostics(): Promise<LogoutDiagnostics> {
  const [issuedAt, tokenDevice] = await Promise.all([loadTokenIssuedAt(), loadTokenDeviceId()]);
  const { rejections, firstRejectionAt, lastRefresh } = readCollectedRejections();
  const currentDevice = getLastSentDeviceId();
  const now = Date.now();
  const tokenAgeDays = issuedAt === null ? null : Math.round(((now - issuedAt) / DAY_MS) * 10) / 10;
  const sampled = rejections.slice(0, SAMPLED_REJECTIONS);
  const serverMessage = sampled.find((rejection) => rejection.serverMessage)?.serverMessage ?? null;
  return {
    logoutKind: classifyLogout({ tokenDevice, currentDevice, tokenAgeDays, serverMessage, lastRefresh, now }),
    userId: getAuthCredentials().userId,
    tokenAgeDays,
    tokenDeviceFp: fingerprintOf(tokenDevice),
    currentDeviceFp: fingerprintOf(currentDevice),
    deviceIdMatches: tokenDevice !== null && tokenDevice === currentDevice,
    rejectedRequestCount: rejections.length,
    rejectedSample: sampled.map(({ method, url }) => `${method} ${reportedAddress(url)}`.trim()).filter(Boolean),
    serverMessage,
    errorCode: sampled.find(({ errorCode }) => errorCode !== undefined)?.errorCode ?? null,
    msSinceFirstRejection: firstRejectionAt === null ? null : now - firstRejectionAt,
    lastRefreshResult: lastRefresh?.result ?? null,
    msSinceLastRefresh: lastRefresh ? now - lastRefresh.at : null,
  };
}
