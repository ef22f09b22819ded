import { isDraftChatId } from '@/chat/engine/chatIds';
import type { ChatSession } from '@/chat/engine/ChatSession';
import { HOME_COMPOSER, useChatInputStore } from '@/chat/engine/chatStores';
import { cancelEdit, type ChatDraft, returnDraft, returnEdit, takeDraft } from '@/composer/chatDrafts';

/** What a question brings back to the composer when it does not go out. */
export interface RefusedQuestion extends ChatDraft {
  /** The question that was edited, and how it had been sent. */
  edited?: { blockId: string; sentText: string };
}

/** Nobody can return to a new chat whose first question has not gone out: what it holds goes to home. */
function moveHomeIfEmpty(session: ChatSession) {
  const key = session.getId();
  if (isDraftChatId(key) && session.messageCount() === 0) returnDraft(HOME_COMPOSER, takeDraft(key));
}

/** The one way back for a question that was refused, held back or withdrawn: to the composer of its own chat. */
export function giveBack(session: ChatSession, { edited, ...draft }: RefusedQuestion) {
  const key = session.getId();
  if (edited) returnEdit(key, edited.blockId, edited.sentText, draft);
  else returnDraft(key, draft);
  if (useChatInputStore.getState().composerKey !== key) moveHomeIfEmpty(session);
}

/** An edit ends when its chat is left. The draft stays. */
export function leaveComposer(session: ChatSession) {
  cancelEdit(session.getId());
  moveHomeIfEmpty(session);
}
