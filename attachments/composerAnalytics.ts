import { trackCtaFromCurrentPage } from '@/analytics/currentPage';
import { trackAttachPanelOpen, trackAttachPick, trackAttachTipDismiss } from '@/analytics/trackers';

import type { AttachComposerAnalytics } from './attachComposer';

export const attachComposerAnalytics: Required<AttachComposerAnalytics> = {
  onTipDismiss: trackAttachTipDismiss,
  onPanelOpen() {
    trackAttachPanelOpen();
    trackCtaFromCurrentPage({ btn_name: 'btn_attach', placement: 'chat_composer' });
  },
  onPick: trackAttachPick,
};
