import { getAuthCredentials } from '@/session/credentials';
import { registerLogoutStep } from '@/session/logoutSteps';

import { removeCopies } from './deviceCopies';
import { useAttachmentDraftStore } from './draftStore';
import { forgetTextBehindPicker } from './textBehindPicker';
import type { AttachmentCard, AttachmentRef } from './types';

export * from './draftStore';
export type { AttachmentCard, AttachmentRef } from './types';

let signOuts = 0;

/** For work that waits: the result tells whether the person who is here now has stayed signed in since. */
export function watchPerson(): () => boolean {
  const before = signOuts;
  const { userId } = getAuthCredentials();
  return () => signOuts === before && getAuthCredentials().userId === userId;
}

// The next person must neither see nor send what the last one had attached, nor may it stay on the phone.
registerLogoutStep('attachmentDrafts', () => {
  signOuts += 1;
  const { byChatKey, clearDrafts } = useAttachmentDraftStore.getState();
  Object.keys(byChatKey).forEach(clearDrafts);
  removeCopies();
  void forgetTextBehindPicker();
});

type SendAttachments =
  | { ok: true; attachments?: AttachmentRef[]; attachmentCards?: AttachmentCard[] }
  | { ok: false; reason: 'uploading' | 'failed' | 'empty_text_with_attachments'; message: string };

/** Whether a question may leave the composer, and what goes with it. */
export function prepareSendAttachments(key: string, text: string): SendAttachments {
  const store = useAttachmentDraftStore.getState();
  if (store.getDrafts(key).length === 0) return { ok: true };
  if (store.hasUploading(key)) return { ok: false, reason: 'uploading', message: '附件上传中，请稍候再发送' };
  if (store.hasFailed(key)) {
    return { ok: false, reason: 'failed', message: '有附件上传失败，请重试或删除后再发送' };
  }
  const attachments = store.readyRefs(key);
  if (attachments.length === 0) return { ok: true };
  if (!text.trim()) {
    const message = '请输入文字后再发送（不能只发附件）';
    return { ok: false, reason: 'empty_text_with_attachments', message };
  }
  return { ok: true, attachments, attachmentCards: store.readyAttachments(key) };
}

type Cards = readonly AttachmentCard[] | null | undefined;

/** Fills the composer with the attachments of a message that is being edited. */
export function seedComposerAttachmentsFromMessage(key: string, cards: Cards) {
  const store = useAttachmentDraftStore.getState();
  const kept = (cards ?? []).filter(({ attachmentId }) => attachmentId?.trim());
  if (kept.length === 0) {
    store.clearDrafts(key);
    return;
  }
  store.setDrafts(
    key,
    kept.map((card) => ({
      localId: card.attachmentId,
      status: 'ready',
      displayName: card.displayName || 'file',
      mimeType: card.mimeType || 'application/octet-stream',
      size: card.size || 0,
      localPreviewUrl: card.previewUrl,
      progress: 100,
      attachment: card,
    })),
  );
}

export function toEditResendAttachmentOptions(cards: Cards): {
  attachmentCards: AttachmentCard[];
  attachments: AttachmentRef[];
} {
  const attachmentCards = [...(cards ?? [])];
  const ids = attachmentCards.map(({ attachmentId }) => attachmentId?.trim()).filter(Boolean);
  return { attachmentCards, attachments: ids.map((attachmentId) => ({ attachmentId })) };
}
