import type { ChatAttachments } from './attachComposer';

interface ChatAttachOverlayProps {
  attach: ChatAttachments;
  isDark?: boolean;
}

/** The panel that offers camera, album and files. Nothing can be attached yet, so it draws nothing. */
export function ChatAttachOverlay(_props: ChatAttachOverlayProps) {
  return null;
}
