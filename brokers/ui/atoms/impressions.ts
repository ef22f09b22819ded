import { useEffect, useEffectEvent, useRef } from 'react';

import { type BrokerEventProps, trackBroker } from '../../core/tracking';

const IMPRESSION_MS = 1000;

/** Reports once that an entry has stood unchanged on screen for a second. */
export function useEntryImpression(entry_point: string, properties?: BrokerEventProps, enabled = true) {
  const hasReported = useRef(false);
  const content = JSON.stringify(properties ?? {});
  const report = useEffectEvent(() => {
    hasReported.current = true;
    trackBroker('broker_entry_impression', { entry_point, ...properties });
  });
  useEffect(() => {
    if (!enabled || hasReported.current) return undefined;
    const timer = setTimeout(() => report(), IMPRESSION_MS);
    return () => clearTimeout(timer);
  }, [enabled, entry_point, content]);
}

const reportedKeys = new Set<string>();

/** Once for each key, for as long as the app runs. */
export function useReportOnce(key: string | null | undefined, report: () => void) {
  const send = useEffectEvent(report);
  useEffect(() => {
    if (!key || reportedKeys.has(key)) return;
    reportedKeys.add(key);
    send();
  }, [key]);
}
