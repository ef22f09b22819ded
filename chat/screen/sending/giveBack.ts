import type { ChatSession } from '@/chat/engine/ChatSession';
import { type ChatDraft, returnDraft, returnEdit } from '@/composer/chatDrafts';

/** What a question brings back to the composer when it does not go out. */
export interface RefusedQuestion extends ChatDraft {
  /** The question that was edited, and how it had been sent. */
  edited?: { blockId: string; sentText: string };
}

/** The one way back for a question that was refused, held back or withdrawn: to the composer of its own chat. */
export function giveBack(session: ChatSession, { edited, ...draft }: RefusedQuestion) {
  if (edited) returnEdit(session.getId(), edited.blockId, edited.sentText, draft);
  else returnDraft(session.getId(), draft);
}
