/*
 * Takes one attempt to link an account from the tap to its result. openQuintaraAuthSession refuses
 * parallel attempts, registers the flow and turns exceptions into error results. In between,
 * visitPage fetches a token, opens the brokerage's page and waits until the web view session
 * delivers a verdict. The running flag lives in useLinkSession and is released however the attempt
 * ends.
 */
import type { router as appRouter } from 'expo-router';

import {
  trackQuintaraBindFail,
  trackQuintaraBindStart,
  trackQuintaraBindSuccess,
  trackQvBindTokenResult,
} from '@/analytics/cardTrackers';
import { watchShownChat } from '@/chat/engine/sessionSwitch';
import type { AppLocale } from '@/i18n/appLocale';

import { buildQuintaraOAuthAuthorizeUrl } from './addresses';
import {
  beginActiveBindFlow,
  type BindFlowSeed,
  ensureBindFlowId,
  nextBindAttemptIndex,
  reportBindFlowSessionResult,
} from './bindFlows';
import { beginLinkVisit, isLinkedAfterVisit, useQuintaraBindStore, watchLinkOwner } from './bindStore';
import { errorMessageOr, readLinkFailure } from './linkFailure';
import { useLinkSession } from './linkSession';
import { fetchQuintaraAuthRequestToken } from './linkStatus';
import { dismissQuintaraOAuthCancelled } from './oauthCallback';
import {
  beginQuintaraOAuthWebViewSession,
  cancelQuintaraOAuthWebViewSession,
  type QuintaraAuthSessionResult,
} from './oauthWebViewSession';
import { type QuintaraAuthReturnTo, setPendingQuintaraAuthReturnTo } from './returnTarget';

export const QUINTARA_AUTH_SESSION_IN_PROGRESS = 'QUINTARA_AUTH_SESSION_IN_PROGRESS';

const OPEN_METHOD = 'in_app_webview';

type Router = Pick<typeof appRouter, 'push'>;

interface Flow extends Required<BindFlowSeed> {
  isReauth: boolean;
}

/**
 * Any source other than 'chat', such as 'account', counts as settings.
 */
export const defaultBindFlowSeed = ({ source }: QuintaraAuthReturnTo): BindFlowSeed =>
  source === 'chat'
    ? { entryPoint: 'chat_card', cardType: 'chat_card' }
    : { entryPoint: 'settings', cardType: 'settings_card' };

/**
 * Each call takes the next attempt number, refused attempts included: a second tap during the
 * first session is reported as attempt 2.
 */
function reportStart(flow: Flow, entry: string, status: 'started' | 'blocked_in_progress') {
  trackQuintaraBindStart({
    entry,
    bind_flow_id: flow.bindFlowId,
    entry_point: flow.entryPoint,
    card_type: flow.cardType,
    open_method: OPEN_METHOD,
    is_reauth: flow.isReauth,
    status,
    attempt_index: nextBindAttemptIndex(),
  });
}

/**
 * A failed request comes back as a value instead of an exception, so that visitPage can first
 * check whether the person is still there.
 */
async function requestToken(flow: Flow): Promise<{ token: string } | { failure: string }> {
  const askedAt = Date.now();
  const report = (result: { status: 'success' | 'fail'; fail_code?: string }) =>
    trackQvBindTokenResult({
      bind_flow_id: flow.bindFlowId,
      entry_point: flow.entryPoint,
      latency_ms: Date.now() - askedAt,
      ...result,
    });
  try {
    const token = await fetchQuintaraAuthRequestToken({ reauth: flow.isReauth });
    report({ status: 'success' });
    return { token };
  } catch (error) {
    const failure = errorMessageOr(error, 'AUTH_REQUEST_TOKEN_FAILED');
    // The code of the service is preferred, and the message stands in when there is none. A reply
    // with code 1600001 and message 'Not yet' is reported as '1600001', while the caller gets 'Not
    // yet'.
    report({ status: 'fail', fail_code: readLinkFailure(error).code ?? failure });
    return { failure };
  }
}

async function visitPage(
  flow: Flow,
  locale: AppLocale,
  returnTo: QuintaraAuthReturnTo,
  router: Router,
): Promise<QuintaraAuthSessionResult> {
  // Both watches start before the request, because they compare the later state with the present
  // one. Started after the await, they would take the new person or chat for the original.
  const isSameOwner = watchLinkOwner();
  const hasStayed = watchShownChat();
  const reply = await requestToken(flow);
  // With this token the next person's brokerage account would be linked to the one who has left.
  if (!isSameOwner() || !hasStayed()) return { type: 'cancelled', cancelType: 'gesture' };
  // Comes after the check above, so a failed request of somebody who has left ends as cancelled
  // and not as an error.
  if ('failure' in reply) return { type: 'error', message: reply.failure };
  setPendingQuintaraAuthReturnTo(returnTo);
  const address = buildQuintaraOAuthAuthorizeUrl(reply.token, locale, flow.bindFlowId);
  // The promise runs its function at once, so the session is registered before the page opens and
  // an early result already finds its receiver.
  const verdict = new Promise<QuintaraAuthSessionResult>((resolve) =>
    beginQuintaraOAuthWebViewSession(resolve, returnTo),
  );
  beginLinkVisit();
  // The finished address is encoded as a whole, which keeps its own query characters inside the
  // one url parameter.
  router.push({ pathname: '/quintara-oauth', params: { url: encodeURIComponent(address) } });
  const result = await verdict;
  // The person may have allowed the link, and left before the page could tell.
  if (result.type !== 'success' && isSameOwner()) void isLinkedAfterVisit();
  return result;
}

/**
 * A cancelled session sends neither of the two entry events; it shows only in the result of the
 * flow.
 */
function reportEnd(entry: string, result: QuintaraAuthSessionResult) {
  if (result.type === 'success') trackQuintaraBindSuccess({ entry });
  if (result.type === 'error') trackQuintaraBindFail({ entry, fail_reason: result.message });
  reportBindFlowSessionResult(result);
  return result;
}

/** Takes the person through the brokerage's page. One session runs at a time; it never rejects and shows no message. */
export async function openQuintaraAuthSession(
  locale: AppLocale,
  returnTo: QuintaraAuthReturnTo,
  router?: Router,
  seed: BindFlowSeed = defaultBindFlowSeed(returnTo),
): Promise<QuintaraAuthSessionResult> {
  const entry = returnTo.source;
  const isReauth = useQuintaraBindStore.getState().status === 'bound';
  // The id is settled before the check for a running session, so that a refused attempt is
  // reported under one as well.
  const flow = { ...seed, bindFlowId: ensureBindFlowId(seed), isReauth };
  if (useLinkSession.getState().isRunning) {
    reportStart(flow, entry, 'blocked_in_progress');
    return { type: 'error', message: QUINTARA_AUTH_SESSION_IN_PROGRESS };
  }
  // Leaves before the flag is set and the start is reported, so there is nothing to undo.
  if (!router) return { type: 'error', message: 'ROUTER_REQUIRED' };

  // No await lies between the check of the flag and this line, so two calls in quick succession
  // cannot both get through.
  useLinkSession.setState({ isRunning: true });
  try {
    const startedAt = Date.now();
    reportStart(flow, entry, 'started');
    // Must precede the visit: without an active flow, the result that reportEnd passes on would be
    // dropped.
    beginActiveBindFlow({ ...flow, startedAt, openMethod: OPEN_METHOD });
    return reportEnd(entry, await visitPage(flow, locale, returnTo, router));
  } catch (error) {
    // No screen waits: later callbacks must not be kept for one.
    cancelQuintaraOAuthWebViewSession();
    dismissQuintaraOAuthCancelled();
    return reportEnd(entry, { type: 'error', message: errorMessageOr(error, 'QUINTARA_AUTH_SESSION_FAILED') });
  } finally {
    // Runs on success, cancellation and error alike; a flag left set would refuse each later
    // attempt.
    useLinkSession.setState({ isRunning: false });
  }
}
