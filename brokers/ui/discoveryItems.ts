import { watchUser } from '@/session/authStore';

import type { BrokerAccount } from '../core/brokers';
import { type DiscoveryRunOptions, isRunning, pollDiscovery, runDiscovery } from '../core/discoveries';
import type { HoldingsRead } from '../core/discoveryCards';
import { newItemId, useBrokerChatStore } from './brokerChatStore';
import { notify } from './notices';

/** Items whose view is on screen, or whose reading has just begun. Only these are polled. */
const mounted = new Set<string>();
const inFlight = new Set<string>();

const inserts = () => useBrokerChatStore.getState();

function findDiscovery(itemId: string) {
  for (const [chatKey, entries] of Object.entries(inserts().entries)) {
    const item = entries.find((entry) => entry.item.id === itemId)?.item;
    if (item?.kind === 'discovery') return { chatKey, item };
  }
  return undefined;
}

/** The item ends also after a sign-out, or it would read for ever when its owner is back. Only the toast is left out. */
function finishRead(itemId: string, read: HoldingsRead, wasSlow: boolean, isSignedIn: boolean) {
  if (isRunning(read)) return;
  const discoveryId = read.discovery_id || undefined;
  if (read.status === 'fail') {
    inserts().update(itemId, { phase: read.attempt >= 2 ? 'fail2' : 'fail1', wasSlow, discoveryId });
    return;
  }
  inserts().update(itemId, { phase: 'done', read, wasSlow, discoveryId });
  if (wasSlow && isSignedIn) notify('diag.slowDone', { name: findDiscovery(itemId)?.item.name ?? '' });
}

/** Shows on the item how a reading goes, for as long as the item is on screen. */
async function follow(itemId: string, wasSlow: boolean, run: (options: DiscoveryRunOptions) => Promise<HoldingsRead>) {
  const isSignedIn = watchUser();
  const progress = { wasSlow };
  inFlight.add(itemId);
  try {
    const read = await run({
      cancelled: () => !mounted.has(itemId) || !isSignedIn(),
      onUpdate: ({ status, discovery_id: discoveryId }) => {
        if (status === 'reading') inserts().update(itemId, { discoveryId });
        if (status !== 'slow' || progress.wasSlow) return;
        progress.wasSlow = true;
        inserts().update(itemId, { phase: 'slow', wasSlow: true, discoveryId });
      },
    });
    finishRead(itemId, read, progress.wasSlow, isSignedIn());
  } finally {
    inFlight.delete(itemId);
  }
}

async function runRead(itemId: string, chatKey: string, accountId: string, retryOf?: string) {
  if (inFlight.has(itemId)) return;
  mounted.add(itemId);
  inserts().update(itemId, { phase: 'reading' });
  await follow(itemId, false, (options) =>
    runDiscovery(chatKey, accountId, { ...options, retryOf, placement: 'chat' }),
  );
}

/** Reads the holdings of a live account into a chat; without a place, after its last message. */
export function startDiscovery(chatKey: string, account: BrokerAccount, afterIndex?: number) {
  const { account_id: accountId, broker, name, mode } = account;
  if (mode !== 'live') return;
  const id = newItemId('diag');
  inserts().add(chatKey, { id, kind: 'discovery', accountId, broker, name, phase: 'reading' }, afterIndex);
  void runRead(id, chatKey, accountId);
}

export function retryDiscovery(itemId: string, accountId: string) {
  const found = findDiscovery(itemId);
  if (found) void runRead(itemId, found.chatKey, accountId, found.item.discoveryId);
}

/** An unfinished reading rests while its item is away, and goes on when that is back. */
export function setDiscoveryMounted(itemId: string, isMounted: boolean) {
  if (!isMounted) return void mounted.delete(itemId);
  mounted.add(itemId);
  const item = findDiscovery(itemId)?.item;
  if (inFlight.has(itemId) || !item?.discoveryId || (item.phase !== 'reading' && item.phase !== 'slow')) return;
  const read = { discovery_id: item.discoveryId, account_id: item.accountId, status: item.phase, attempt: 1 };
  void follow(itemId, Boolean(item.wasSlow), (options) => pollDiscovery(read, options));
}
