import { type BindFlowId, createBindFlowId } from '@/analytics/flowIds';
import type { BindFlowOutcome } from '@/quintara-link/bindFlows';
import { watchUser } from '@/session/authStore';

import { waitForBrokerAccount } from '../core/store';
import { type AuthBegin, beginAuthTrack, trackAuthResult, trackBroker } from '../core/tracking';
import { type BrokerEntryContext, openQuintaraBind } from './brokerUiStore';
import { ENTRY_POINT } from './entryPoint';

let pending: { bindFlowId: BindFlowId; entry: string; reauth: boolean; begin: AuthBegin } | undefined;

export const quintaraAuthFlowId = () => pending?.bindFlowId;

/** Quintara has a dialog and a page of its own; here the attempt is only noted, for its report. */
export function startQuintaraAuth(ctx: BrokerEntryContext, reauth: boolean) {
  const entry = ENTRY_POINT[ctx.entry];
  trackBroker('broker_auth_start', { broker_id: 'quintara', entry_point: entry, is_reauth: reauth });
  pending = { bindFlowId: createBindFlowId(), entry, reauth, begin: beginAuthTrack('quintara') };
  openQuintaraBind(ctx);
}

/** Hears of every Quintara link, and reports the first outcome of the one that began here. */
export function onQuintaraBindResult(outcome: BindFlowOutcome, bindFlowId?: string) {
  if (!pending || pending.bindFlowId !== bindFlowId) return;
  const { begin, entry, reauth } = pending;
  pending = undefined;
  const result = { begin, broker: 'quintara', entry, reauth, endedAt: Date.now() };
  if (outcome !== 'success') {
    trackAuthResult({ ...result, failReason: outcome === 'error' ? 'auth_error' : outcome });
    return;
  }
  const isSignedIn = watchUser();
  void waitForBrokerAccount('quintara').then((account) => {
    if (isSignedIn()) trackAuthResult({ ...result, failReason: account ? undefined : 'account_missing' });
  });
}
