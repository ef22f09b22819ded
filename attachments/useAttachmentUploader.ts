import { useMemo } from 'react';

import { isDraftChatId } from '@/chat/engine/chatIds';

import type { UploadAttachment } from './attachComposer';
import {
  type AttachmentDraft,
  followComposer,
  type PickedFile,
  releasePreview,
  useAttachmentDraftStore,
  watchPerson,
} from './drafts';
import {
  isSafeAttachmentPreviewUrl,
  isSupportedAttachmentMime,
  mapAttachmentApiError,
  resolveAttachmentMime,
  validateAttachmentFile,
} from './rules';
import { errorCodeOf, messageForPerson } from './uploadErrors';

export interface AttachmentUploaderOptions {
  chatKey: string;
  chatId?: string;
  upload: UploadAttachment;
  onValidateError?: (text: string) => void;
  onUploadError?: (text: string) => void;
}

const store = () => useAttachmentDraftStore.getState();

function previewAddressOf(source: PickedFile) {
  if (!('uri' in source)) return URL.createObjectURL(source);
  return isSafeAttachmentPreviewUrl(source.uri) ? source.uri : undefined;
}

function describe(source: PickedFile) {
  const mimeType = resolveAttachmentMime('uri' in source ? source.mimeType : source.type, source.name);
  const localPreviewUrl = isSupportedAttachmentMime(mimeType) ? previewAddressOf(source) : undefined;
  return { displayName: source.name, mimeType, size: source.size, localPreviewUrl };
}

function createUploadQueue({ chatKey, chatId, upload, onValidateError, onUploadError }: AttachmentUploaderOptions) {
  // The drafts of a new chat move to another key when the service names it.
  const keyOf = (localId: string) =>
    Object.entries(store().byChatKey).find(([, held]) => held.some((draft) => draft.localId === localId))?.[0];
  const find = (localId: string) =>
    store()
      .getDrafts(keyOf(localId) ?? chatKey)
      .find((draft) => draft.localId === localId);

  async function uploadDraft(localId: string, source: PickedFile) {
    // The store ignores a change to a draft that has gone meanwhile.
    const update = (patch: Partial<AttachmentDraft>) => store().updateDraft(keyOf(localId) ?? chatKey, localId, patch);
    const onProgress = (progress: number) => {
      if (find(localId)?.progress !== progress) update({ progress });
    };
    const key = keyOf(localId) ?? chatKey;
    // A new chat has got its id since the pick.
    const idByNow = key === chatKey || isDraftChatId(key) ? chatId : key;
    try {
      const attachment = await upload({ source, chatId: idByNow, onProgress });
      update({ status: 'ready', progress: 100, attachment, errorMessage: undefined });
    } catch (error) {
      if (!find(localId)) return;
      const errorMessage = mapAttachmentApiError(errorCodeOf(error), messageForPerson(error));
      update({ status: 'failed', errorMessage });
      onUploadError?.(errorMessage);
    }
  }

  return {
    /** Uploads strictly one file after the other. Resolves with the number of drafts added. */
    async enqueueFiles(sources: readonly PickedFile[], currentKey = followComposer(chatKey)): Promise<number> {
      const isStillHere = watchPerson();
      let added = 0;
      for (const source of sources) {
        if (!isStillHere()) break;
        const key = currentKey();
        const file = describe(source);
        const check = validateAttachmentFile({ ...file, currentCount: store().getDrafts(key).length });
        if (check.ok) {
          added += 1;
          await uploadDraft(store().addDraft(key, { ...file, status: 'uploading', progress: 0, source }), source);
        } else {
          releasePreview(file);
          onValidateError?.(check.message);
        }
      }
      return added;
    },

    /** An upload that is under way goes on, and its outcome is dropped. */
    removeDraft: (localId: string) => store().removeDraft(chatKey, localId),

    async retryDraft(localId: string) {
      const draft = find(localId);
      if (!draft?.source || draft.status === 'uploading') return;
      store().updateDraft(chatKey, localId, { status: 'uploading', progress: 0, errorMessage: undefined });
      await uploadDraft(localId, draft.source);
    },
  };
}

/** Turns picked files into the drafts of one composer, and keeps their status current. */
export function useAttachmentUploader(options: AttachmentUploaderOptions) {
  const { chatKey, chatId, upload, onValidateError, onUploadError } = options;
  return useMemo(
    () => createUploadQueue({ chatKey, chatId, upload, onValidateError, onUploadError }),
    [chatKey, chatId, upload, onValidateError, onUploadError],
  );
}
