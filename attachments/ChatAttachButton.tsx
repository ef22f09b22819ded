import type { ChatAttachments } from './attachComposer';

interface ChatAttachButtonProps {
  attach: ChatAttachments;
  isDark?: boolean;
}

/** Opens the panel. Nothing can be attached yet, so it draws nothing. */
export function ChatAttachButton(_props: ChatAttachButtonProps) {
  return null;
}
