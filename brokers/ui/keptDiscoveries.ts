import { numberOf, recordsOf, textOf } from '@/service/utils/unknownValues';
import { signedInUserId } from '@/session/authStore';

import { onBrokerUserChange } from '../core/brokerUser';
import { isServerChatId } from '../core/service';
import { readJson, writeJsonAsync } from '../core/storage';
import { type DiscoveryItem, useBrokerChatStore } from './brokerChatStore';

const STORAGE_KEY = 'velta.broker.discoveries';
const MAX_KEPT = 50;

type KeptDiscovery = { chatId: string; afterIndex: number } & Omit<DiscoveryItem, 'kind' | 'read'>;

const PHASES = ['reading', 'slow', 'done', 'fail1', 'fail2'] as const;

/** Items that an earlier process has left, as long as their reading has not been fetched again. */
const unfetched = new Set<string>();
let restored: Promise<void> | undefined;

export const isUnfetched = (itemId: string) => unfetched.has(itemId);
export const noteFetched = (itemId: string) => void unfetched.delete(itemId);

function readKept(record: Record<string, unknown>) {
  const [chatId, id, accountId] = [record.chatId, record.id, record.accountId].map(textOf);
  const phase = PHASES.find((known) => known === record.phase);
  if (!isServerChatId(chatId) || !id || !accountId || !phase) return undefined;
  const item: DiscoveryItem = {
    id,
    kind: 'discovery',
    accountId,
    broker: textOf(record.broker),
    name: textOf(record.name),
    phase,
    discoveryId: textOf(record.discoveryId) || undefined,
    wasSlow: record.wasSlow === true,
  };
  return { chatId: chatId!, afterIndex: numberOf(record.afterIndex) ?? -1, item };
}

async function restore() {
  const { userId, items } = await readJson(STORAGE_KEY, { userId: '', items: [] });
  if (userId !== signedInUserId()) return;
  for (const { chatId, afterIndex, item } of recordsOf(items).flatMap((record) => readKept(record) ?? [])) {
    const { entries, add } = useBrokerChatStore.getState();
    if (entries[chatId]?.some((entry) => entry.item.id === item.id)) continue;
    if (item.phase !== 'fail1' && item.phase !== 'fail2') unfetched.add(item.id);
    add(chatId, item, afterIndex);
  }
}

/** Puts the readings of earlier processes back into their chats. Only what the service needs to find them is kept. */
export const restoreDiscoveries = () => (restored ??= restore());

/** To be called after each change of a reading, so that its chat has it after a restart too. */
export async function keepDiscoveries() {
  // Before the stored ones are known, a write would lose them.
  await restoreDiscoveries();
  const items = Object.entries(useBrokerChatStore.getState().entries).flatMap(([chatId, entries]) =>
    entries.flatMap(({ afterIndex, item }): KeptDiscovery[] => {
      if (item.kind !== 'discovery' || !isServerChatId(chatId)) return [];
      const { kind: _kind, read: _read, ...kept } = item;
      return [{ chatId, afterIndex, ...kept }];
    }),
  );
  // Ids grow with time.
  items.sort((a, b) => (a.id < b.id ? -1 : 1));
  await writeJsonAsync(STORAGE_KEY, { userId: signedInUserId(), items: items.slice(-MAX_KEPT) });
}

async function forgetOthers() {
  const userId = signedInUserId();
  const stored = await readJson(STORAGE_KEY, { userId: '' });
  if (stored.userId !== userId) await writeJsonAsync(STORAGE_KEY, { userId, items: [] });
}

// The next person finds nothing of what was read for the last one.
onBrokerUserChange(() => {
  unfetched.clear();
  restored = undefined;
  useBrokerChatStore.setState({ entries: {} });
  void forgetOthers();
});
