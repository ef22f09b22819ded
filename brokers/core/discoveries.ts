import { create } from 'zustand';

import { pause } from '@/service/utils/pause';

import { watchBrokerUser } from './brokerUser';
import type { HoldingsRead } from './discoveryCards';
import { brokerErrorCode, isServerChatId } from './service';
import { brokerApi } from './slots';
import { trackBroker, trackBrokerOfAccount } from './tracking';

const READING_POLL_MS = 1500;
const SLOW_POLL_MS = 5000;

export interface DiscoveryRunOptions {
  placement?: string;
  /** The discovery whose failed reading is repeated. */
  retryOf?: string | null;
  /** Asked after every pause. */
  cancelled?: () => boolean;
  /** Gets the first reading, and each one whose status is new. */
  onUpdate?: (read: HoldingsRead) => void;
}

const startTimes = new Map<string, number>();
const reportedIds = new Set<string>();
const slowIds = new Set<string>();

export const isRunning = ({ status }: HoldingsRead) => status === 'reading' || status === 'slow';

function noteSlowness({ discovery_id, status }: HoldingsRead) {
  if (status === 'slow') slowIds.add(discovery_id);
}

/** Once for each discovery; a start that failed has no id and is reported every time. */
function reportRead({ discovery_id: id, account_id, status, attempt, stats }: HoldingsRead, isRetry = false) {
  if (reportedIds.has(id)) return;
  if (id) reportedIds.add(id);
  const startedAt = startTimes.get(id);
  startTimes.delete(id);
  trackBroker('holdings_read_result', {
    broker_id: trackBrokerOfAccount(account_id),
    account_id,
    result: status,
    attempt: isRetry || attempt >= 2 ? 2 : 1,
    duration_ms: startedAt === undefined ? undefined : Math.max(0, Date.now() - startedAt),
    position_count: stats?.position_count,
    was_slow: status === 'slow' || slowIds.delete(id),
    report_by: 'client',
  });
}

/** Follows a discovery to its end. A run that is cancelled gives the last reading, which is still running. */
export async function pollDiscovery(read: HoldingsRead, options: DiscoveryRunOptions = {}): Promise<HoldingsRead> {
  if (!isRunning(read)) return read;
  const isSameUser = watchBrokerUser();
  let current = read;
  noteSlowness(current);
  while (isRunning(current)) {
    await pause(current.status === 'slow' ? SLOW_POLL_MS : READING_POLL_MS);
    if (!isSameUser()) return current;
    if (options.cancelled?.()) break;
    try {
      const answer = await brokerApi().getDiscovery(current.discovery_id);
      if (!isSameUser()) return current;
      noteSlowness(answer);
      if (answer.status !== current.status) options.onUpdate?.(answer);
      current = answer;
    } catch {
      // The service reads on; the next poll asks again.
    }
  }
  if (current.status !== 'reading') reportRead(current);
  return current;
}

/**
 * Goes on with a reading of an earlier process, and asks at once. One that the service does not know any more has
 * failed. Only news is reported.
 */
export async function resumeDiscovery(read: HoldingsRead, isNews: boolean, options: DiscoveryRunOptions) {
  if (!isNews) reportedIds.add(read.discovery_id);
  const answer = await brokerApi()
    .getDiscovery(read.discovery_id)
    .catch((error: unknown) => (brokerErrorCode(error) ? { ...read, status: 'fail' as const } : read));
  if (isRunning(answer)) return pollDiscovery(answer, options);
  reportRead(answer);
  return answer;
}

async function startReading(chatId: string, accountId: string, { placement = 'chat', retryOf }: DiscoveryRunOptions) {
  const start = { accountIds: [accountId], placement, retryOf: retryOf ?? null };
  return (await brokerApi().startDiscoveries(chatId, start))[0];
}

/** Lets the service read the holdings of an account for a chat. Its failures come back as a failed reading. */
export async function runDiscovery(
  chatId: string,
  accountId: string,
  options: DiscoveryRunOptions = {},
): Promise<HoldingsRead> {
  const failed: HoldingsRead = { discovery_id: '', account_id: accountId, status: 'fail', attempt: 1 };
  if (!isServerChatId(chatId)) return failed;
  const isSameUser = watchBrokerUser();
  const isRetry = Boolean(options.retryOf);
  const startedAt = Date.now();
  const first = await startReading(chatId, accountId, options).catch(() => undefined);
  if (!isSameUser()) return failed;
  if (!first) {
    reportRead(failed, isRetry);
    return failed;
  }

  startTimes.set(first.discovery_id, startedAt);
  options.onUpdate?.(first);
  if (!isRunning(first)) reportRead(first, isRetry);
  return pollDiscovery(first, options);
}

/** The discoveries that an answer shows as a card, and that a chat therefore need not show a second time. */
export const useServerDiscoveries = create<{ ids: Record<string, true> }>()(() => ({ ids: {} }));

export function markServerDiscovery(discoveryId?: string | null) {
  const { ids } = useServerDiscoveries.getState();
  if (discoveryId && ids[discoveryId] !== true) useServerDiscoveries.setState({ ids: { ...ids, [discoveryId]: true } });
}
