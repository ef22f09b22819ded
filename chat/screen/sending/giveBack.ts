import { useEffect } from 'react';

import { seedComposerAttachmentsFromMessage, useAttachmentDraftStore } from '@/attachments/drafts';
import type { AttachmentCard } from '@/attachments/types';
import type { ChatSession } from '@/chat/engine/ChatSession';
import { useChatInputStore, useChatMsgStore } from '@/chat/engine/chatStores';
import { chatSessionRegistry } from '@/chat/engine/sessionRegistry';

/** What a question brings back to the composer when it does not go out. */
export interface RefusedQuestion {
  text: string;
  files?: AttachmentCard[];
  /** The question that was edited, and how it had been sent. */
  edited?: { blockId: string; sentText: string };
}

/** For chats that are not on screen, or whose composer is taken by an edit. */
const waiting = new WeakMap<ChatSession, RefusedQuestion[]>();

const isOnScreen = (session: ChatSession) =>
  chatSessionRegistry.get(useChatMsgStore.getState().activeRouteChatId ?? '') === session;

/** What has been written meanwhile follows the question. */
const withWritten = (text: string, written: string) =>
  !written.trim() || written.trim() === text.trim() ? text : `${text}\n${written}`;

function putIntoComposer(session: ChatSession, { text, files, edited }: RefusedQuestion) {
  const { inputValue, startEditUserMessage, setInputValue } = useChatInputStore.getState();
  if (edited) startEditUserMessage(edited.blockId, edited.sentText);
  setInputValue(withWritten(text, inputValue));
  if (!files?.length) return;
  const key = session.getId();
  const { getDrafts, setDrafts } = useAttachmentDraftStore.getState();
  const added = getDrafts(key);
  seedComposerAttachmentsFromMessage(key, files);
  setDrafts(key, [...getDrafts(key), ...added]);
}

/** The one way back for a question that was refused, held back or withdrawn: to the composer of its own chat. */
export function giveBack(session: ChatSession, question: RefusedQuestion) {
  if (isOnScreen(session) && !useChatInputStore.getState().editingUserBlockId) putIntoComposer(session, question);
  else waiting.set(session, [...(waiting.get(session) ?? []), question]);
}

/** Hands out what waits for this chat, once it is on screen and its composer is free. */
export function useGivenBack(session: ChatSession | undefined) {
  const isShown = useChatMsgStore(() => session !== undefined && isOnScreen(session));
  const isEditing = useChatInputStore((state) => Boolean(state.editingUserBlockId));
  useEffect(() => {
    if (!session || !isShown || isEditing) return;
    const questions = waiting.get(session) ?? [];
    waiting.delete(session);
    questions.forEach((question) => giveBack(session, question));
  }, [session, isShown, isEditing]);
}
