import { useEffect, useRef, useState } from 'react';

import type {
  AttachComposer,
  AttachComposerAnalytics,
  AttachTipDismissReason,
  UploadAttachment,
} from './attachComposer';
import { type AttachmentDraft, type PickedFile, useAttachmentDraftStore, watchPerson } from './drafts';
import { dismissAttachFeatureTip, type FeatureTipRemote, readAttachFeatureTipDismissed } from './featureTip';
import { isDocumentMime, isImageMime } from './rules';
import { useAttachmentUploader } from './useAttachmentUploader';

export interface AttachComposerOptions {
  chatKey: string;
  chatId?: string;
  userId?: string | null;
  upload: UploadAttachment;
  /** Shows a refusal or a failure to the person. */
  onNotify?: (text: string) => void;
  disabled?: boolean;
  /** In place of the server access that the start installs. */
  featureTipRemote?: FeatureTipRemote;
  analytics?: AttachComposerAnalytics;
  onRequireLogin?: () => void;
}

function previewFlagsOf(drafts: readonly AttachmentDraft[]): AttachComposer['previewFlags'] {
  const images = drafts.filter(({ mimeType }) => isImageMime(mimeType));
  return {
    hasImage: images.some(({ status }) => status !== 'failed'),
    hasFailedImage: images.some(({ status }) => status === 'failed'),
    hasFile: drafts.some(({ mimeType }) => isDocumentMime(mimeType)),
    uploadingImage: images.some(({ status }) => status === 'uploading'),
  };
}

/** The tip is not drawn, but each dismissal is recorded, and a person's first one is reported. */
function useDismissTip({ userId, featureTipRemote, analytics }: AttachComposerOptions) {
  const known = useRef({ dismissed: true, dismissedHere: false });

  useEffect(() => {
    const tip = { dismissed: true, dismissedHere: false };
    known.current = tip;
    void readAttachFeatureTipDismissed(userId, featureTipRemote).then((dismissed) => {
      if (!tip.dismissedHere) tip.dismissed = dismissed;
    });
  }, [userId, featureTipRemote]);

  return (reason: AttachTipDismissReason = 'close_btn') => {
    const wasDismissed = known.current.dismissed;
    Object.assign(known.current, { dismissed: true, dismissedHere: true });
    dismissAttachFeatureTip(userId, featureTipRemote);
    if (!wasDismissed) analytics?.onTipDismiss?.(reason);
  };
}

/** The drafts, the panel and the upload queue of one composer. */
export function useAttachComposer(options: AttachComposerOptions): AttachComposer {
  const { chatKey, chatId, userId, upload, onNotify, disabled = false, analytics, onRequireLogin } = options;
  const drafts = useAttachmentDraftStore((state) => state.getDrafts(chatKey));
  const queue = useAttachmentUploader({ chatKey, chatId, upload, onValidateError: onNotify, onUploadError: onNotify });
  const dismissTip = useDismissTip(options);
  const [lightboxUri, setLightboxUri] = useState<string | null>(null);
  const [panelOpen, setPanelOpen] = useState(false);
  if (disabled && panelOpen) setPanelOpen(false);

  const closePanel = () => setPanelOpen(false);

  function togglePanel() {
    if (disabled) return;
    if (!userId) return onRequireLogin?.();
    dismissTip('plus_btn');
    setPanelOpen(!panelOpen);
    if (!panelOpen) analytics?.onPanelOpen?.();
  }

  async function enqueueFiles(sources: readonly PickedFile[]) {
    if (sources.length === 0) return 0;
    closePanel();
    const isStillHere = watchPerson();
    const added = await queue.enqueueFiles(sources);
    if (added > 0 && isStillHere()) dismissTip('pick_success');
    return added;
  }

  return {
    drafts,
    uploading: drafts.some(({ status }) => status === 'uploading'),
    disabled,
    panelOpen,
    setPanelOpen,
    closePanel,
    togglePanel,
    tipVisible: false,
    featureTipEnabled: false,
    tipDismissed: true,
    dismissTip,
    reportPick: (kind) => analytics?.onPick?.(kind),
    lightboxUri,
    setLightboxUri,
    previewFlags: previewFlagsOf(drafts),
    removeDraft: queue.removeDraft,
    retryDraft: queue.retryDraft,
    enqueueFiles,
  };
}
