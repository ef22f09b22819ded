import { useSyncExternalStore } from 'react';

import { initialChatSendUiState } from '@/chat/engine/chatEngine';
import type { ChatSession, ChatSessionUiSnapshot } from '@/chat/engine/ChatSession';
import { useChatSession } from '@/chat/engine/sessionRegistry';
import { neverChanges } from '@/service/utils/neverChanges';

const useField = <Value>(session: ChatSession | undefined, read: (ui: ChatSessionUiSnapshot) => Value) =>
  useSyncExternalStore(session?.subscribe ?? neverChanges, () => session && read(session.getUiSnapshot()));

/**
 * What a chat is doing, for its screen and composer. An answer that streams counts as being revealed all the time:
 * its text catches up with every piece, and each time the screen would be drawn again.
 */
export function useChatSendState(chatId?: string) {
  const { session, resolvedId } = useChatSession(chatId);
  const { isConnecting, isStreaming, lastError } = useField(session, (ui) => ui.sendUi) ?? initialChatSendUiState;
  const isRevealing = useField(session, (ui) => ui.isRevealing || ui.sendUi.isStreaming) ?? false;
  const resolvedChatId = useField(session, (ui) => ui.resolvedChatId);
  const messageCount = useField(session, (ui) => ui.messageCount) ?? 0;
  return { session, resolvedId, resolvedChatId, messageCount, isConnecting, isStreaming, isRevealing, lastError };
}
