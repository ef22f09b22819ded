import { useEffect, useEffectEvent, useRef } from 'react';

import { type BrokerChatEntry, useBrokerChatEntries } from '@/brokers/ui/brokerChatStore';
import { BrokerChatEntries } from '@/brokers/ui/chat/BrokerChatEntries';
import { useBrokerChatObserver } from '@/brokers/ui/chat/useBrokerChatObserver';
import type { BotMessageBlock } from '@/chat/engine/blocks';

/** Leaves the new entry time to be laid out. */
const TAIL_SCROLL_DELAY_MS = 80;

const tailKeyOf = (entries: BrokerChatEntry[], messageCount: number) =>
  entries
    .filter(({ afterIndex }) => afterIndex >= messageCount - 1)
    .map(({ item }) => `${item.id}:${item.kind === 'discovery' ? item.phase : ''}`)
    .join(',');

/** What the brokers put between the messages, as the list takes it. */
export function useBrokerEntries(
  chatKey: string | undefined,
  messages: BotMessageBlock[],
  { busy, historyLoading }: { busy: boolean; historyLoading: boolean },
  scrollToBottom: () => void,
) {
  useBrokerChatObserver(chatKey, messages, { busy, historyLoading });
  const entries = useBrokerChatEntries(chatKey);

  const tailKey = tailKeyOf(entries, messages.length);
  const seenTailKey = useRef('');
  const scroll = useEffectEvent(scrollToBottom);
  useEffect(() => {
    const hasChanged = tailKey !== seenTailKey.current;
    seenTailKey.current = tailKey;
    if (!hasChanged || !tailKey || historyLoading) return undefined;
    const timer = setTimeout(() => scroll(), TAIL_SCROLL_DELAY_MS);
    return () => clearTimeout(timer);
  }, [tailKey, historyLoading]);

  const draw = (belongs: (entry: BrokerChatEntry) => boolean) => {
    const drawn = chatKey ? entries.filter(belongs) : [];
    return chatKey && drawn.length > 0 ? <BrokerChatEntries entries={drawn} chatKey={chatKey} /> : null;
  };
  return {
    listHeader: draw(({ afterIndex }) => afterIndex < 0),
    renderAfterItem: (index: number) => draw(({ afterIndex }) => afterIndex === index),
    afterItemKey: `|${JSON.stringify(entries)}`,
  };
}
