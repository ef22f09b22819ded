import type { ChatAttachments } from './attachComposer';
import { ATTACH_UI, type AttachUiLabels } from './attachUi';
import { EMPTY_ATTACHMENT_DRAFTS } from './drafts';

export interface ChatAttachmentsOptions {
  /** Where the composer's drafts are kept; the empty text for a composer without attachments. */
  chatKey: string;
  chatId?: string;
  disabled?: boolean;
  labels?: AttachUiLabels;
}

const ignore = () => {};
const ignoreLater = async () => {};

// Nothing can be attached yet: every composer is at rest.
const AT_REST: Omit<ChatAttachments, 'disabled' | 'labels'> = {
  drafts: EMPTY_ATTACHMENT_DRAFTS,
  uploading: false,
  panelOpen: false,
  setPanelOpen: ignore,
  closePanel: ignore,
  togglePanel: ignore,
  tipVisible: false,
  featureTipEnabled: false,
  tipDismissed: true,
  dismissTip: ignore,
  reportPick: ignore,
  lightboxUri: null,
  setLightboxUri: ignore,
  previewFlags: { hasImage: false, hasFailedImage: false, hasFile: false, uploadingImage: false },
  removeDraft: ignore,
  retryDraft: ignoreLater,
  enqueueFiles: async () => 0,
  pickCamera: ignoreLater,
  pickImages: ignoreLater,
  pickFiles: ignoreLater,
};

export function useChatAttachments({
  disabled = false,
  labels = ATTACH_UI.labels,
}: ChatAttachmentsOptions): ChatAttachments {
  return { ...AT_REST, disabled, labels };
}
