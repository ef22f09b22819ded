import { setChatInlineErrorActive } from '@/service/apiErrors';

import type { BotMessageBlock } from './blocks';
import { isDraftChatId } from './chatIds';
import { useChatInputStore, useChatMsgStore } from './chatStores';
import { chatSessionRegistry } from './sessionRegistry';

/** What a screen needs to know about the chat that it leaves. */
export interface ChatSessionLeaveResult {
  leavingDraftId: string | null;
  /** The service's id behind it, or the empty text. */
  leavingRealChatId: string;
}

export interface ChatSessionSwitchResult extends ChatSessionLeaveResult {
  needsHistoryLoad: boolean;
}

export const readRealChatIdFromMessageList = (messages: readonly BotMessageBlock[]): string =>
  messages.find(({ chatId }) => chatId && !isDraftChatId(chatId))?.chatId ?? '';

export const readRealChatIdFromSession = (chatId: string): string =>
  readRealChatIdFromMessageList(chatSessionRegistry.get(chatId)?.getSnapshot().messages ?? []);

/** Called before a wait; afterwards the result is false when the person has opened or left a chat. */
export function watchShownChat(): () => boolean {
  const shownId = () => useChatMsgStore.getState().activeRouteChatId ?? '';
  const before = shownId();
  return () => chatSessionRegistry.resolve(shownId()) === chatSessionRegistry.resolve(before);
}

function readLeaving(currentChatId?: string | null): ChatSessionLeaveResult {
  const id = currentChatId?.trim() ?? '';
  return {
    leavingDraftId: isDraftChatId(id) ? id : null,
    leavingRealChatId: id ? readRealChatIdFromSession(id) : '',
  };
}

function resetComposer() {
  useChatInputStore.getState().putComposerAside();
  setChatInlineErrorActive(false);
}

/** Begins a new chat. */
export function startDraftChatSession(draftId: string, currentChatId?: string | null): ChatSessionLeaveResult {
  const leaving = readLeaving(currentChatId);
  chatSessionRegistry.getOrCreate(draftId);
  resetComposer();
  return leaving;
}

/** Leaves for a screen without a chat. */
export function leaveActiveChatSession(currentChatId?: string | null): ChatSessionLeaveResult {
  const leaving = readLeaving(currentChatId);
  resetComposer();
  return leaving;
}

export function switchToChatSession(targetChatId: string, currentChatId?: string | null): ChatSessionSwitchResult {
  const target = targetChatId.trim();
  const leaving = readLeaving(currentChatId);
  const known = target ? chatSessionRegistry.get(target) : undefined;
  const needsHistoryLoad = Boolean(target) && !known?.getSnapshot().messages.length;
  if (target) chatSessionRegistry.getOrCreate(target);
  resetComposer();
  return { ...leaving, needsHistoryLoad };
}
