import { useEffect, useLayoutEffect, useRef, useState } from 'react';

import { veltaSensorsContext } from '@/analytics/funnelContext';
import { type BotMessageBlock, isActiveGenerationStatus, normalizeToolContent } from '@/chat/engine/blocks';
import { isDraftChatId } from '@/chat/engine/chatIds';
import { getChatHistoryMessage } from '@/chat/engine/chatService';
import type { ChatSession } from '@/chat/engine/ChatSession';
import { chatSessionRegistry } from '@/chat/engine/sessionRegistry';
import { appTranslator } from '@/i18n/translator';

import { useHistoryLoadNonce } from './useHistoryLoadNonce';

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

/** The service's copy may already hold the round that was asked while it was fetched. */
function blocksBefore([question, answer]: BotMessageBlock[], blocks: BotMessageBlock[]): BotMessageBlock[] {
  const index = blocks.findLastIndex(({ role, message }, at) => {
    if (role !== 'user' || message !== question?.message) return false;
    const reply = blocks[at + 1];
    return !reply || reply.blockId === answer?.blockId || isActiveGenerationStatus(reply.status);
  });
  return index < 0 ? blocks : blocks.slice(0, index);
}

/** Gives the service's blocks, and the rounds that the person has added to the session in the meantime. */
async function fetchHistory(chatId: string, session: ChatSession, isAskedEarly: boolean) {
  const countBefore = isAskedEarly ? 0 : session.messageCount();
  let hasSent = isAskedEarly;
  const stopWatching = session.subscribe(() => void (hasSent ||= session.isSending()));
  const chat = await getChatHistoryMessage(chatId).finally(stopWatching);
  const added = hasSent ? session.getCachedMessages().slice(countBefore) : [];
  return {
    blocks: Array.isArray(chat?.blocks) ? normalizeHistoryBlocks(chat.blocks) : undefined,
    newRounds: added[0]?.role === 'user' ? added : undefined,
  };
}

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
  const wasEmpty = session.messageCount() === 0;
  await session.ready();
  if (isStale()) return;
  // A question that comes before the device's cache has been read keeps that out: only its own round is there.
  const isAskedEarly = wasEmpty && session.isSending() && session.messageCount() === 2;
  if (shouldSkipHistoryLoad(session, isForced) && !lacksLastAnswer(session) && !isAskedEarly) {
    session.resumeIfNeeded();
    return show(SETTLED);
  }

  show({ isHistoryLoading: shouldMaskOnEnter(chatId) });
  try {
    const { blocks, newRounds } = await fetchHistory(chatId, session, isAskedEarly);
    // Also when the screen is gone: the short list would be stored, and pass for the whole chat.
    if (blocks && newRounds && chatSessionRegistry.get(chatId) === session) {
      session.setMessages([...blocksBefore(newRounds, blocks), ...newRounds]);
    }
    if (isStale()) return;
    if (blocks) {
      if (!newRounds) applyHistory(session, blocks, isForced);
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
  const historyLoadNonce = useHistoryLoadNonce();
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
  // The failure must not stand below the answer to a new question.
  useEffect(() => {
    const session = initError && routeChatId ? chatSessionRegistry.get(routeChatId) : undefined;
    const lastQuestion = () => session?.getCachedMessages().findLast(({ role }) => role === 'user');
    const failedAt = lastQuestion();
    return session?.subscribe(() => {
      if (lastQuestion() !== failedAt) setState((current) => ({ ...current, initError: undefined }));
    });
  }, [initError, routeChatId]);

  return { isHistoryLoading, initError };
}
