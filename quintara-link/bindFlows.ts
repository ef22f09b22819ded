/*
 * Follows the running link flow in memory and in a stored record, and reports its page load and
 * its result. beginActiveBindFlow must come first, since reports without an active flow are
 * dropped. The first result ends the flow, informs the listener and removes the record after
 * tracking. Records of earlier runs are handled by reportOrphanedBindFlow, and the two sets of ids
 * keep both ways from reporting the same flow.
 */
import { trackQvBindPageLoad, trackQvBindResult } from '@/analytics/cardTrackers';
import { createBindFlowId } from '@/analytics/flowIds';
import { isWithin } from '@/service/utils/isWithin';

import {
  type BindFlowRecord,
  changeBindFlowRecords,
  markBindFlowRecordReported,
  readBindFlowRecord,
  removeBindFlowRecord,
  saveBindFlowRecord,
} from './bindFlowRecords';
import { useQuintaraBindStore } from './bindStore';
import type { BindCancelType, QuintaraAuthSessionResult } from './oauthWebViewSession';

/** How the person came to link an account. */
export interface BindFlowSeed {
  entryPoint: string;
  cardType: string;
  /** Given by a caller that has reported something under it already. */
  bindFlowId?: string;
}

interface ActiveBindFlow extends Omit<BindFlowRecord, 'reported'> {
  cardType: string;
  openMethod: 'in_app_webview';
  pageLoadReported: boolean;
}

/**
 * Serves as the source of the type and, at run time, as the list that tells known reasons from
 * others.
 */
const FAIL_REASONS = [
  'cancelled',
  'user_dismiss',
  'token_missing',
  'status_failed',
  'token_expired',
  'denied',
  'callback_invalid',
  'timeout',
  'unknown',
] as const;
export type BindFailReason = (typeof FAIL_REASONS)[number];

export type BindFlowResult =
  | { status: 'success' }
  | { status: 'fail'; message?: string; failReason?: BindFailReason }
  | { status: 'cancel'; cancelType?: BindCancelType };

export type BindFlowOutcome = 'success' | 'closed' | 'denied' | 'error';
type OutcomeListener = (outcome: BindFlowOutcome, bindFlowId: string) => void;
type ResultEvent = Parameters<typeof trackQvBindResult>[0];

/**
 * Tried from top to bottom, and the first match wins: 'Timeout: Expired' gives token_expired,
 * because that pattern stands before the one for timeouts. The anchored patterns need the whole
 * message, the last two match anywhere in it.
 */
const REASONS_OF_MESSAGES: [RegExp, BindFailReason][] = [
  [/^AUTH_REQUEST_TOKEN_MISSING$/, 'token_missing'],
  [/^(VELTA_AUTH_STATUS|AUTH_REQUEST_TOKEN)_FAILED$/, 'status_failed'],
  [/^QUINTARA_AUTH_DENIED$/, 'denied'],
  [/^QUINTARA_AUTH_(CALLBACK_INVALID|CALLBACK_FAILED|URL_INVALID)$/, 'callback_invalid'],
  [/expired/i, 'token_expired'],
  [/timeout|timed out/i, 'timeout'],
];

const LONGEST_ORPHAN_AGE_MS = 24 * 60 * 60_000;

/**
 * A new flow replaces one that has no result yet; the record of the replaced flow stays on the
 * device for a later run.
 */
let activeFlow: ActiveBindFlow | undefined;
let attempts = 0;
let outcomeListener: OutcomeListener | undefined;
let orphansChecked = false;
/**
 * Flows of this run. The search for orphans leaves their records alone, as their results may still
 * come.
 */
const startedIds = new Set<string>();
/**
 * Guards against a second report under the same id, also when a caller starts another flow with
 * it.
 */
const reportedIds = new Set<string>();

/**
 * Stays at 0 when the device's clock has been set back since.
 */
const msSince = (time: number) => Math.max(0, Date.now() - time);

export const ensureBindFlowId = (seed: Pick<BindFlowSeed, 'bindFlowId'>): string =>
  seed.bindFlowId || createBindFlowId();

export const nextBindAttemptIndex = () => ++attempts;

/**
 * The message is trimmed first, so ' AUTH_REQUEST_TOKEN_FAILED ' still gives status_failed. A
 * missing or empty one fits no pattern and gives 'unknown'.
 */
export const mapBindFailReason = (message?: string | null): BindFailReason =>
  REASONS_OF_MESSAGES.find(([pattern]) => pattern.test(message?.trim() ?? ''))?.[1] ?? 'unknown';

/** There is one listener at a time; a call without one removes it. */
export function onBindFlowResult(listener?: OutcomeListener | null) {
  outcomeListener = listener ?? undefined;
}

export function beginActiveBindFlow(flow: Omit<ActiveBindFlow, 'pageLoadReported'>) {
  const { bindFlowId, entryPoint, isReauth, startedAt } = flow;
  activeFlow = { ...flow, pageLoadReported: false };
  startedIds.add(bindFlowId);
  // Not awaited, so a result may come before the record is written. That is harmless, as changes
  // to the records are queued and the marking follows the saving.
  void saveBindFlowRecord({ bindFlowId, entryPoint, isReauth, startedAt });
}

const flowProperties = (flow: BindFlowRecord) => ({
  bind_flow_id: flow.bindFlowId,
  entry_point: flow.entryPoint,
  is_reauth: flow.isReauth,
});

/** Only the first load of a flow counts. */
export function reportBindPageLoad({ status, reason }: { status: 'success' | 'fail'; reason?: string }) {
  if (!activeFlow || activeFlow.pageLoadReported) return;
  activeFlow.pageLoadReported = true;
  trackQvBindPageLoad({
    ...flowProperties(activeFlow),
    load_status: status,
    ...(status === 'success' ? { load_ms: msSince(activeFlow.startedAt) } : { fail_reason: reason }),
  });
}

function resultProperties(result: BindFlowResult): Partial<ResultEvent> {
  if (result.status === 'cancel') return { cancel_type: result.cancelType };
  if (result.status === 'fail') {
    // A reason the caller knows wins over the one read from the message, and the message itself is
    // sent along in both cases.
    return { fail_reason: result.failReason ?? mapBindFailReason(result.message), fail_message_raw: result.message };
  }
  const { status, statusFailed, accountType = 'live' } = useQuintaraBindStore.getState();
  // The account type is stated only when the link is bound and its status did not fail; a missing
  // type then counts as live.
  return status === 'bound' && !statusFailed ? { account_type: accountType } : {};
}

function outcomeOf({ status, cancel_type, fail_reason }: ResultEvent): BindFlowOutcome {
  if (status === 'success') return 'success';
  // A refusal arrives either as a cancellation of type 'quintara_deny' or as a failure with reason
  // 'denied'. It is checked before the status, otherwise the first kind would count as 'closed'.
  if (cancel_type === 'quintara_deny' || fail_reason === 'denied') return 'denied';
  return status === 'cancel' ? 'closed' : 'error';
}

/** In this order: an app that is ended in between never reports the flow a second time. */
async function sendResultWithPersistence(event: ResultEvent) {
  // If the app ends right after this step, the next run finds the mark and deletes the record
  // unreported: a result can get lost here, but not doubled.
  await markBindFlowRecordReported(event.bind_flow_id);
  trackQvBindResult(event);
  await removeBindFlowRecord(event.bind_flow_id);
}

export function reportBindFlowResult(result: BindFlowResult) {
  const flow = activeFlow;
  if (!flow || reportedIds.has(flow.bindFlowId)) return;
  // Cleared before the listener is called, so a further result, even one the listener itself
  // reports, finds no flow.
  activeFlow = undefined;
  reportedIds.add(flow.bindFlowId);
  const event = {
    ...flowProperties(flow),
    ...resultProperties(result),
    status: result.status,
    duration_ms: msSince(flow.startedAt),
  };
  // Not awaited: the listener below hears of the outcome before the event has been tracked.
  void sendResultWithPersistence(event);
  try {
    outcomeListener?.(outcomeOf(event), flow.bindFlowId);
  } catch {
    // The flow has ended, whatever the listener makes of it.
  }
}

export function reportBindFlowSessionResult(result: QuintaraAuthSessionResult) {
  switch (result.type) {
    case 'success':
      return reportBindFlowResult({ status: 'success' });
    case 'cancelled':
      return reportBindFlowResult({ status: 'cancel', cancelType: result.cancelType });
    case 'error': {
      // A reason that is not in the list becomes undefined, which leaves the decision to the
      // message.
      const failReason = FAIL_REASONS.find((known) => known === result.reason);
      return reportBindFlowResult({ status: 'fail', message: result.message, failReason });
    }
  }
}

/**
 * A flow started 23 hours ago passes; one of 25 hours ago or with a start in the future does not.
 * A record without a numeric start is read as 0 and so is too old.
 */
const awaitsReport = ({ bindFlowId, reported, startedAt }: BindFlowRecord) =>
  !reported && !reportedIds.has(bindFlowId) && isWithin(startedAt, LONGEST_ORPHAN_AGE_MS + 1);

/** Reports the flows during which the app was ended as given up. Runs once in a process. */
export async function reportOrphanedBindFlow(): Promise<void> {
  if (orphansChecked) return;
  // Set before the first await, so a call made in the meantime returns at once.
  orphansChecked = true;
  const orphans: BindFlowRecord[] = [];
  // The marks of all orphans are written in one change before the first report leaves, which keeps
  // a run that ends halfway from causing repeats.
  await changeBindFlowRecords((records) => {
    for (const [id, stored] of Object.entries(records)) {
      if (startedIds.has(id)) continue;
      const record = readBindFlowRecord(id, stored);
      if (record && awaitsReport(record)) {
        records[id] = { ...record, reported: true };
        orphans.push(record);
      } else {
        // Drops what can no longer be reported: unreadable records, those outside the time limit
        // and those already marked.
        delete records[id];
      }
    }
  });
  await Promise.all(
    orphans.map((orphan) => {
      reportedIds.add(orphan.bindFlowId);
      // Carries no duration, because the record holds only the start and not the moment the flow
      // was given up.
      trackQvBindResult({ ...flowProperties(orphan), status: 'cancel', fail_reason: 'user_dismiss' });
      return removeBindFlowRecord(orphan.bindFlowId);
    }),
  );
}
