import { isDraftChatId } from '@/chat/engine/chatIds';
import { readRealChatIdFromSession } from '@/chat/engine/sessionSwitch';

/** Whether two ids name one conversation: a draft keeps its id in places after the service has named it. */
export function isSameChatSession(chatId: string, otherId?: string | null): boolean {
  if (!chatId.trim() || !otherId?.trim()) return false;
  if (chatId === otherId) return true;
  const realId = readRealChatIdFromSession(chatId);
  const otherRealId = readRealChatIdFromSession(otherId);
  return (
    (realId !== '' && realId === otherRealId) ||
    (isDraftChatId(chatId) && otherId === realId) ||
    (isDraftChatId(otherId) && chatId === otherRealId)
  );
}
