import { getAuthCredentials } from '@/session/credentials';

import { COMMON_RESPONSE_CODES } from './clientHeaders';
import { type AuthRefreshResult, waitForInflightRefresh } from './refreshGate';
import { isRecord } from './utils/unknownValues';

export type UnauthorizedAction = 'reject' | 'replay' | 'logout';

/** A reply that led to a sign-out, kept for the diagnosis of that sign-out. */
export interface UnauthorizedRejection {
  url: string;
  method: string;
  serverMessage: string;
  errorCode?: number | string;
}

export interface CollectedRejections {
  rejections: UnauthorizedRejection[];
  firstRejectionAt: number | null;
  lastRefresh: { result: AuthRefreshResult; at: number } | null;
}

const WHOLE_REJECTIONS = 5;
/** Only the number of the later ones matters. */
const PLACEHOLDER: UnauthorizedRejection = { url: '', method: '', serverMessage: '' };

let handler: (() => unknown) | null = null;
let record: CollectedRejections = { rejections: [], firstRejectionAt: null, lastRefresh: null };

export function setHttpUnauthorizedHandler(next: (() => unknown) | null) {
  handler = next;
}

export function notifyHttpUnauthorized() {
  const run = async () => handler?.();
  run().catch((error: unknown) => console.warn('[http] sign-out failed', error));
}

/** What to do about an unauthorised reply to a call that was sent with these credentials. */
export async function decideUnauthorizedAction(
  usedToken?: string | null,
  usedUserId?: string | null,
): Promise<UnauthorizedAction> {
  await waitForInflightRefresh();
  const { token, userId } = getAuthCredentials();
  if (!token) return 'reject';
  // Somebody else has signed in meanwhile: the call must not run again in that person's name.
  if (usedUserId && usedUserId !== userId) return 'reject';
  return token === usedToken ? 'logout' : 'replay';
}

export function noteUnauthorizedRejection(rejection: UnauthorizedRejection) {
  record.firstRejectionAt ??= Date.now();
  record.rejections.push(record.rejections.length < WHOLE_REJECTIONS ? rejection : PLACEHOLDER);
}

/** For a stream, which the request client does not carry. It ends the session like any other refused call. */
export async function noteUnauthorizedStream(call: { url: string; method: string }, authorization?: string) {
  const action = await decideUnauthorizedAction(authorization?.replace(/^Bearer /, ''));
  if (action !== 'logout') return;
  noteUnauthorizedRejection({ ...call, serverMessage: '', errorCode: COMMON_RESPONSE_CODES.UNAUTHORIZED });
  notifyHttpUnauthorized();
}

export function noteRefreshOutcome(result: AuthRefreshResult) {
  record.lastRefresh = { result, at: Date.now() };
}

export const readCollectedRejections = (): CollectedRejections => ({ ...record, rejections: [...record.rejections] });

export function resetUnauthorizedRejections() {
  record = { rejections: [], firstRejectionAt: null, lastRefresh: null };
}

export function isUnauthorizedBody(body: unknown): boolean {
  const code = isRecord(body) ? body.code : undefined;
  return code === COMMON_RESPONSE_CODES.UNAUTHORIZED || code === String(COMMON_RESPONSE_CODES.UNAUTHORIZED);
}

/** Tells whether a call failed because the sign-in is no longer valid; the sign-out path deals with those. */
export function isUnauthorizedError(error: unknown): boolean {
  // The platform's replies share no class: they are known by what they offer.
  const { status, text } = (error ?? {}) as { status?: unknown; text?: unknown };
  if (typeof status === 'number' && typeof text === 'function') return status === COMMON_RESPONSE_CODES.UNAUTHORIZED;
  return isUnauthorizedBody(error);
}
