import { registerLogoutStep } from '@/session/logoutSteps';

import { resetChatGray } from './chatGray';
import { useChatInputStore, useChatMsgStore } from './chatStores';
import { clearChatHistoryCache } from './historyClear';
import { resetAllChatSessions } from './sessionRegistry';

/** The chat part of a sign-out. Nothing is awaited: the sessions are gone at once, the stored chats soon after. */
export function resetChatSessionFully(userId?: string | null) {
  void resetAllChatSessions(userId);
  useChatMsgStore.getState().clearStore();
  useChatInputStore.getState().clearComposers();
}

registerLogoutStep('chatSessions', resetChatSessionFully);
registerLogoutStep('historyCache', clearChatHistoryCache);
registerLogoutStep('chatGray', resetChatGray);
