import type { AttachUiLabels } from './attachUi';
import type { AttachmentCard, AttachmentDraft, PickedFile } from './drafts';

export type AttachTipDismissReason = 'close_btn' | 'plus_btn' | 'pick_success' | 'composer';
export type AttachPickKind = 'camera' | 'album' | 'file';

export interface UploadRequest {
  source: PickedFile;
  chatId?: string;
  /** Gets whole percentages. */
  onProgress?: (percent: number) => void;
  /** Gets the address of the app's own copy of a document, once there is one. */
  onCopied?: (uri: string) => void;
}

/** Rejects with an error that may carry a `code`. */
export type UploadAttachment = (request: UploadRequest) => Promise<AttachmentCard>;

export interface AttachComposerAnalytics {
  onTipDismiss?: (reason: AttachTipDismissReason) => void;
  onPanelOpen?: () => void;
  onPick?: (kind: AttachPickKind) => void;
}

/** Everything that one composer's attachment views need. */
export interface AttachComposer {
  drafts: AttachmentDraft[];
  uploading: boolean;
  disabled: boolean;
  panelOpen: boolean;
  setPanelOpen: (open: boolean) => void;
  closePanel: () => void;
  togglePanel: () => void;
  tipVisible: boolean;
  featureTipEnabled: boolean;
  tipDismissed: boolean;
  dismissTip: (reason?: AttachTipDismissReason) => void;
  reportPick: (kind: AttachPickKind) => void;
  /** Address of the image that is shown full screen. */
  lightboxUri: string | null;
  setLightboxUri: (address: string | null) => void;
  previewFlags: { hasImage: boolean; hasFailedImage: boolean; hasFile: boolean; uploadingImage: boolean };
  removeDraft: (localId: string) => void;
  retryDraft: (localId: string) => Promise<void>;
  /** Resolves with the number of drafts added, when all of them are uploaded. */
  enqueueFiles: (sources: readonly PickedFile[]) => Promise<number>;
}

/** The composer's attachments with the pickers of the app. */
export interface ChatAttachments extends AttachComposer {
  pickCamera: () => Promise<void>;
  pickImages: () => Promise<void>;
  pickFiles: () => Promise<void>;
  labels: AttachUiLabels;
}

/** What the composer gives each of its attachment views. */
export interface AttachViewProps {
  attach: ChatAttachments;
  isDark?: boolean;
}
