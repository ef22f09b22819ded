import { seedComposerAttachmentsFromMessage } from '@/attachments/drafts';
import { type AttachmentDraft, releasePreview, useAttachmentDraftStore } from '@/attachments/draftStore';
import type { AttachmentCard } from '@/attachments/types';
import {
  composerText,
  editOf,
  EMPTY_COMPOSER,
  HOME_COMPOSER,
  joinTexts,
  useChatInputStore,
} from '@/chat/engine/chatStores';
import { chatSessionRegistry } from '@/chat/engine/sessionRegistry';

/** What stands in a composer. It belongs to its chat until the person sends it or removes it. */
export interface ChatDraft {
  text: string;
  files: readonly AttachmentDraft[];
}

const composers = useChatInputStore.getState;
const attachments = useAttachmentDraftStore.getState;

/** Where the draft of a composer waits for the end of an edit. */
const besideEdit = (key: string) => `${key}#beside-edit`;
/** Where the files of a composer can be by now: also at home, when the question of a new chat has stayed unasked. */
export const placesOfFiles = (key: string) => [key, besideEdit(key), HOME_COMPOSER];
const isEditing = (key: string) => Boolean(composerText(composers(), key).editingUserBlockId);
const placeOfDraft = (key: string) => (isEditing(key) ? besideEdit(key) : key);

export const readDraftText = (key: string) => composerText(composers(), key).inputValue;
export const writeDraftText = (key: string, inputValue: string) => composers().writeInComposer(key, { inputValue });
export const useDraftText = (key: string) => useChatInputStore((state) => composerText(state, key).inputValue);

function takeFiles(key: string) {
  const files = attachments().getDrafts(key);
  attachments().setDrafts(key, []);
  return files;
}

/** Empties the composer. What is written and picked from now on belongs to the next question. */
export function takeDraft(key: string, filesKey = key): ChatDraft {
  const text = readDraftText(key);
  writeDraftText(key, '');
  return { text, files: takeFiles(filesKey) };
}

/** The files of a question that leaves. One that comes back is shown as the service has it. */
export const takeFilesToSend = (key: string) =>
  takeFiles(key).map((file) => {
    releasePreview(file);
    return { ...file, localPreviewUrl: file.attachment?.previewUrl };
  });

/** Puts a draft before what the person has written and picked meanwhile. */
export function returnDraft(key: string, { text, files }: ChatDraft) {
  const place = placeOfDraft(key);
  writeDraftText(place, joinTexts(text, readDraftText(place)));
  attachments().setDrafts(place, [...files, ...attachments().getDrafts(place)]);
}

/** Takes out what was returned and now goes elsewhere, and gives those of its files that are still there. */
export function withdrawDraft(key: string, { text, files }: ChatDraft) {
  const place = placeOfDraft(key);
  const written = readDraftText(place);
  if (written.trim() === text.trim()) writeDraftText(place, '');
  else if (written.startsWith(`${text}\n`)) writeDraftText(place, written.slice(text.length + 1));
  const leaves = ({ localId }: AttachmentDraft) => files.some((file) => file.localId === localId);
  const drafts = attachments().getDrafts(place);
  attachments().setDrafts(
    place,
    drafts.filter((file) => !leaves(file)),
  );
  return drafts.filter(leaves);
}

/** For a chat that has got another id. */
export function renameDraft(key: string, newKey: string) {
  for (const place of [(id: string) => id, besideEdit]) {
    composers().renameComposer(place(key), place(newKey));
    attachments().migrateDrafts(place(key), place(newKey));
  }
}

/** For a chat that is deleted. */
export function forgetDraft(chatId: string) {
  const key = chatSessionRegistry.resolve(chatId);
  cancelEdit(key);
  writeDraftText(key, '');
  attachments().clearDrafts(key);
}

/** Fills the composer with a question that was asked before. The draft waits beside it. */
export function startEdit(key: string, blockId: string, sentText: string, cards?: readonly AttachmentCard[]) {
  if (!isEditing(key)) returnDraft(besideEdit(key), takeDraft(key));
  composers().writeInComposer(key, editOf(blockId, sentText));
  attachments().clearDrafts(key);
  seedComposerAttachmentsFromMessage(key, cards);
}

/** Ends an edit, and brings the draft back. */
export function cancelEdit(key: string) {
  if (!isEditing(key)) return;
  composers().writeInComposer(key, EMPTY_COMPOSER);
  attachments().clearDrafts(key);
  returnDraft(key, takeDraft(besideEdit(key)));
}

/** What a card adds to is the next question, also while an earlier one is being edited. */
export const readNextQuestion = (key: string) => readDraftText(placeOfDraft(key));

export function writeNextQuestion(key: string, text: string) {
  cancelEdit(key);
  writeDraftText(key, text);
}

/** Opens an edit again that did not go out. Beside another edit, its text waits as a draft. */
export function returnEdit(key: string, blockId: string, sentText: string, draft: ChatDraft) {
  if (!isEditing(key)) {
    startEdit(key, blockId, sentText);
    writeDraftText(key, draft.text);
    attachments().setDrafts(key, [...draft.files]);
  } else returnDraft(key, draft);
}
