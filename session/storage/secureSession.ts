import { reportAuthSessionEvent } from '../diagnostics/diagnostics';
import { withTimeout } from '../withTimeout';
import {
  bindAuthInstallSession,
  checkAuthInstallBinding,
  clearBoundAuthInstallSession,
  clearHadStoredAuth,
  clearSigningOut,
  ensureInstallSession,
  hadStoredAuth,
  isAuthKeychainMigratedToAFIU,
  loadLastKnownUserId,
  markAuthKeychainMigratedToAFIU,
  markHadStoredAuth,
  markLastKnownUserId,
} from './installSession';
import { deleteSecureItem, readSecureItem, SECURE_OPERATION_LIMIT_MS, writeSecureItem } from './secureItems';

const TOKEN = 'velta_native_token';
const USER_ID = 'velta_native_userId';
const REGION = 'velta_native_region';
const TOKEN_ISSUED_AT = 'velta_native_token_issued_at';
const TOKEN_DEVICE = 'velta_native_token_device';
const IDENTITY = 'velta_native_identity';

const DEFAULT_REGION = 'CN';

export const SECURE_AUTH_RETRY_DELAYS_MS = [0, 300, 800];
const RETRY_READ_LIMIT_MS = 2000;

export interface SecureAuthLoadResult {
  token: string | null;
  userId: string | null;
  region: string;
  /** The read may still succeed later. */
  readFailed: boolean;
}

/** "empty": the storage answered, and token or user id are missing. "failed": it threw or took too long. */
type SecureReadOutcome = 'session' | 'empty' | 'failed';

const emptyResult = (): SecureAuthLoadResult => ({
  token: null,
  userId: null,
  region: DEFAULT_REGION,
  readFailed: false,
});
const failedResult = (): SecureAuthLoadResult => ({ ...emptyResult(), readFailed: true });

let lastOutcome: SecureReadOutcome | null = null;

/** Tells a session that is gone for good from one that is not readable yet; null before the first read. */
export const lastSecureReadOutcome = () => lastOutcome;

export async function loadSecureAuth({ timeoutMs = SECURE_OPERATION_LIMIT_MS } = {}): Promise<SecureAuthLoadResult> {
  let items: (string | null)[];
  try {
    items = await withTimeout(
      Promise.all([readSecureItem(TOKEN), readSecureItem(USER_ID), readSecureItem(REGION)]),
      timeoutMs,
      'loadSecureAuth',
    );
  } catch (error) {
    console.warn('[secureAuth] read failed', error);
    lastOutcome = 'failed';
    return failedResult();
  }
  const [token, userId, region] = items;
  if (!token || !userId) {
    lastOutcome = 'empty';
    const hadSession = (await hadStoredAuth()) === true || (await loadLastKnownUserId()) !== null;
    if (!hadSession) return emptyResult();
    reportAuthSessionEvent('cold_start_empty_but_had_auth');
    return failedResult();
  }

  const session = { token, userId, region: region || DEFAULT_REGION, readFailed: false };
  await markHadStoredAuth();
  await markLastKnownUserId(userId);
  await rewriteItems(session);
  try {
    const binding = await checkAuthInstallBinding();
    if (binding === 'stale') {
      reportAuthSessionEvent('install_session_stale');
      await Promise.all([clearSecureAuth(), clearAccountIdentity()]);
      lastOutcome = 'empty';
      return emptyResult();
    }
    if (binding === 'unknown') reportAuthSessionEvent('install_session_unknown');
  } catch (error) {
    console.warn('[secureAuth] install binding check failed', error);
    lastOutcome = 'failed';
    return failedResult();
  }
  lastOutcome = 'session';
  return session;
}

/** Items of older versions could only be read while the phone was unlocked. Writing them anew changes that. */
async function rewriteItems({ token, userId, region }: { token: string; userId: string; region: string }) {
  try {
    if (await isAuthKeychainMigratedToAFIU()) return;
    const [tokenDeviceId, installSession] = await Promise.all([loadTokenDeviceId(), ensureInstallSession()]);
    await Promise.all([
      writeSecureItem(TOKEN, token),
      writeSecureItem(USER_ID, userId),
      writeSecureItem(REGION, region),
      tokenDeviceId && writeSecureItem(TOKEN_DEVICE, tokenDeviceId),
      bindAuthInstallSession(installSession),
    ]);
    await markAuthKeychainMigratedToAFIU();
  } catch (error) {
    console.warn('[secureAuth] AFIU migration failed', error);
  }
}

/** The first result that is not failed, else the last failed one. */
export async function loadSecureAuthWithRetry(
  delays: readonly number[] = SECURE_AUTH_RETRY_DELAYS_MS,
): Promise<SecureAuthLoadResult> {
  let result = failedResult();
  for (const [attempt, delay] of delays.entries()) {
    if (delay > 0) await new Promise((resolve) => setTimeout(resolve, delay));
    try {
      result = await loadSecureAuth({ timeoutMs: attempt === 0 ? SECURE_OPERATION_LIMIT_MS : RETRY_READ_LIMIT_MS });
    } catch (error) {
      console.warn('[secureAuth] retry attempt threw', error);
      result = failedResult();
    }
    if (!result.readFailed) break;
  }
  return result;
}

let lastChange: Promise<unknown> = Promise.resolve();

/** What a sign-out removes must not come back with a save that began before it. */
function inOrder(change: () => Promise<unknown>): Promise<void> {
  const done = lastChange.then(change);
  lastChange = done.catch(() => undefined);
  return done.then(() => undefined);
}

/** Without a device id, the one stored earlier stays. */
export const saveSecureAuth = (userId: string, token: string, region = DEFAULT_REGION, tokenDeviceId?: string | null) =>
  inOrder(async () => {
    const installSession = await ensureInstallSession();
    await Promise.all([
      writeSecureItem(TOKEN_ISSUED_AT, String(Date.now())),
      writeSecureItem(TOKEN, token),
      writeSecureItem(USER_ID, userId),
      writeSecureItem(REGION, region),
      tokenDeviceId && writeSecureItem(TOKEN_DEVICE, tokenDeviceId),
      bindAuthInstallSession(installSession),
      markHadStoredAuth(),
      markLastKnownUserId(userId),
      markAuthKeychainMigratedToAFIU(),
    ]);
  });

/** Never fails. The account identity stays. */
export const clearSecureAuth = () =>
  inOrder(async () => {
    await Promise.all([
      ...[TOKEN_ISSUED_AT, TOKEN_DEVICE, TOKEN, USER_ID, REGION].map((item) => deleteSecureItem(item)),
      clearBoundAuthInstallSession(),
      clearHadStoredAuth(),
    ]);
    await clearSigningOut();
  });

const readOrNull = (item: string, label: string) =>
  withTimeout(readSecureItem(item), SECURE_OPERATION_LIMIT_MS, label).catch(() => null);

export async function loadTokenIssuedAt(): Promise<number | null> {
  const issuedAt = Number(await readOrNull(TOKEN_ISSUED_AT, 'loadTokenIssuedAt'));
  return Number.isFinite(issuedAt) && issuedAt > 0 ? issuedAt : null;
}

export const loadTokenDeviceId = () => readOrNull(TOKEN_DEVICE, 'loadTokenDeviceId');

/** The e-mail or phone identity of the last sign-in. */
export const loadAccountIdentity = () => readOrNull(IDENTITY, 'loadAccountIdentity');
export const saveAccountIdentity = (identity: string) => writeSecureItem(IDENTITY, identity, 'saveAccountIdentity');
export const clearAccountIdentity = () =>
  deleteSecureItem(IDENTITY, 'clearAccountIdentity', 'clearAccountIdentity:fallback');
