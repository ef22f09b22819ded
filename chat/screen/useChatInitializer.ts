import { useLayoutEffect, useRef, useState } from 'react';

import { veltaSensorsContext } from '@/analytics/funnelContext';
import { type BotMessageBlock, isActiveGenerationStatus, normalizeToolContent } from '@/chat/engine/blocks';
import { isDraftChatId } from '@/chat/engine/chatIds';
import { getChatHistoryMessage } from '@/chat/engine/chatService';
import type { ChatSession } from '@/chat/engine/ChatSession';
import { useChatMsgStore } from '@/chat/engine/chatStores';
import { chatSessionRegistry } from '@/chat/engine/sessionRegistry';
import { appTranslator } from '@/i18n/translator';

/** Nothing is there yet, or the last answer was still being written when it was stored. */
export function isIncompleteHistorySnapshot(messages: readonly BotMessageBlock[]): boolean {
  const last = messages.at(-1);
  return !last || (last.role === 'assistant' && isActiveGenerationStatus(last.status));
}

/** Whether a chat has nothing to show at once. */
export function shouldMaskOnEnter(chatId?: string | null): boolean {
  if (!chatId || isDraftChatId(chatId)) return false;
  return isIncompleteHistorySnapshot(chatSessionRegistry.get(chatId)?.getSnapshot().messages ?? []);
}

export const shouldSkipHistoryLoad = (session: ChatSession, isForced: boolean): boolean =>
  session.isSending() || (!isForced && !isIncompleteHistorySnapshot(session.getSnapshot().messages));

/** The device does not keep an answer that had no text yet, so a stored chat can end with the question. */
const lacksLastAnswer = (session: ChatSession) =>
  !session.isSending() && session.getSnapshot().messages.at(-1)?.role === 'user';

/** The service can list a block twice, and then the first one counts. */
export function normalizeHistoryBlocks(blocks: readonly BotMessageBlock[]): BotMessageBlock[] {
  const seen = new Set<string>();
  return blocks.flatMap((block) => {
    if (!block?.blockId || seen.has(block.blockId)) return [];
    seen.add(block.blockId);
    const toolContent = normalizeToolContent(block.toolContent);
    return [toolContent ? { ...block, toolContent } : { ...block }];
  });
}

interface HistoryState {
  isHistoryLoading: boolean;
  initError?: Error;
}

const SETTLED: HistoryState = { isHistoryLoading: false };

function applyHistory(session: ChatSession, blocks: BotMessageBlock[], isForced: boolean) {
  const local = session.getCachedMessages();
  const isLocalBetter = !isForced && !isIncompleteHistorySnapshot(local) && local.length >= blocks.length;
  if (session.isSending() || isLocalBetter) return;
  session.setMessages(blocks);
  veltaSensorsContext.setChatEntrySource('history_followup');
}

/** Whatever happens, an answer that the service is still writing is read on. */
async function loadHistory(
  chatId: string,
  isForced: boolean,
  isStale: () => boolean,
  show: (state: HistoryState) => void,
) {
  const session = chatSessionRegistry.getOrCreate(chatId);
  if (session.isSending() && !isForced) return show(SETTLED);
  await session.ready();
  if (isStale()) return;
  if (shouldSkipHistoryLoad(session, isForced) && !lacksLastAnswer(session)) {
    session.resumeIfNeeded();
    return show(SETTLED);
  }

  show({ isHistoryLoading: shouldMaskOnEnter(chatId) });
  try {
    const chat = await getChatHistoryMessage(chatId);
    if (isStale()) return;
    if (Array.isArray(chat?.blocks)) {
      applyHistory(session, normalizeHistoryBlocks(chat.blocks), isForced);
      session.resumeIfNeeded();
      return show(SETTLED);
    }
    session.resumeIfNeeded();
    show({ isHistoryLoading: false, initError: new Error(appTranslator.t('chat:loadSessionFailed')) });
  } catch (error) {
    console.error('[chat] loading a chat failed', error);
    if (isStale()) return;
    session.resumeIfNeeded();
    show({ isHistoryLoading: false, initError: error instanceof Error ? error : new Error(String(error)) });
  }
}

/** Brings the messages of the route's chat into its session: from memory, from the device, or from the service. */
export function useChatInitializer({ routeChatId }: { routeChatId?: string }): HistoryState {
  const historyLoadNonce = useChatMsgStore((state) => state.historyLoadNonce);
  const seenNonce = useRef(0);
  const entrance = { routeChatId, historyLoadNonce };
  const enter = () => ({ ...entrance, isHistoryLoading: shouldMaskOnEnter(routeChatId) });
  const [state, setState] = useState<HistoryState & typeof entrance>(enter);
  // Before the first drawing of another chat: its messages must not flash up and vanish.
  if (state.routeChatId !== routeChatId || state.historyLoadNonce !== historyLoadNonce) setState(enter());

  // A chat that has just been named is known at once to need nothing, before the screen is painted.
  useLayoutEffect(() => {
    const isForced = historyLoadNonce > seenNonce.current;
    seenNonce.current = historyLoadNonce;
    let isStale = false;
    const show = (next: HistoryState) => setState({ ...next, routeChatId, historyLoadNonce });
    if (!routeChatId || isDraftChatId(routeChatId)) show(SETTLED);
    else void loadHistory(routeChatId, isForced, () => isStale, show);
    return () => {
      isStale = true;
    };
  }, [routeChatId, historyLoadNonce]);

  const { isHistoryLoading, initError } = state;
  return { isHistoryLoading, initError };
}
