import type { ChatAttachments } from './attachComposer';

interface ChatAttachmentPreviewRowProps {
  attach: ChatAttachments;
  isDark?: boolean;
}

/** The composer's drafts. Nothing can be attached yet, so it draws nothing. */
export function ChatAttachmentPreviewRow(_props: ChatAttachmentPreviewRowProps) {
  return null;
}
