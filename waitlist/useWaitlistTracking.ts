import { useEffect, useMemo, useRef } from 'react';

import {
  trackVeltaProWaitlistClick,
  trackVeltaProWaitlistImpression,
  trackVeltaProWaitlistSubmit,
} from '@/analytics/cardTrackers';
import { createProFlowId, type ProFlowId } from '@/analytics/flowIds';

import type { VeltaProSubmitResult } from './submission';
import type { VeltaProWaitlistStatus } from './useVeltaProWaitlist';

const placement = 'app_home_card';
const ON_HOME = { page_id: 'app_home', placement } as const;

type ClickAction = Parameters<typeof trackVeltaProWaitlistClick>[0]['action'];

/** Reports the impression once the card is `shown`, and ties clicks and submissions to the visit they belong to. */
export function useWaitlistTracking(shown: boolean, status: VeltaProWaitlistStatus, queuePosition?: number) {
  const impressionSent = useRef(false);
  const flowId = useRef<ProFlowId>(undefined);

  useEffect(() => {
    if (!shown || impressionSent.current) return;
    impressionSent.current = true;
    trackVeltaProWaitlistImpression({ waitlist_status: status, queue_position: queuePosition, ...ON_HOME });
  }, [shown, status, queuePosition]);

  return useMemo(
    () => ({
      beginVisit() {
        flowId.current = createProFlowId();
      },
      click(action: ClickAction, about?: { question_id: string }) {
        trackVeltaProWaitlistClick({
          action,
          ...about,
          waitlist_status: status,
          ...ON_HOME,
          pro_flow_id: flowId.current,
        });
      },
      submission(result: Exclude<VeltaProSubmitResult, { status: 'invalid' }>) {
        trackVeltaProWaitlistSubmit({
          ...(result.status === 'ok'
            ? { status: 'success', answer_count: result.answerCount }
            : { status: 'fail', fail_reason: result.reason }),
          queue_position: result.queuePosition,
          placement,
          pro_flow_id: flowId.current,
        });
      },
    }),
    [status],
  );
}
