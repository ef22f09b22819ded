// The chat's views in one place, for outsiders. It leads to all of them: what the start needs, and every view
// named here, imports the single files.
export {
  AttachmentImageLightbox,
  ChatAttachButton,
  ChatAttachLightbox,
  ChatAttachmentPreviewRow,
  ChatAttachOverlay,
  closeNativeImageLightbox,
  NativeDocumentPreviewHost,
  NativeImageLightboxHost,
  NativeTextPreviewHost,
  openNativeAttachmentPreview,
  openNativeImageLightbox,
  setNativeAttachmentPdfOpener,
} from '@/attachments';
export { ChatRemoteImage } from '@/attachments/ChatRemoteImage';
export { PromptInput } from '@/composer/PromptInput';
export {
  clampPromptInputHeight,
  PROMPT_INPUT_DEFAULT_MAX_ROWS,
  PROMPT_INPUT_DEFAULT_ROWS,
  PROMPT_INPUT_FONT_SIZE,
  PROMPT_INPUT_LINE_HEIGHT,
  PROMPT_INPUT_PLACEHOLDERS,
  promptInputHeightForRows,
} from '@/composer/promptRules';
export { DarizidThinkingLoader } from '@/shell/ui-kit/DarizidThinkingLoader';
export { LayoutPressable } from '@/shell/ui-kit/LayoutPressable';

export { HomeGlassSurface } from './cards/kit/HomeGlassSurface';
export { AccountSwitchDivider } from './screen/messages/AccountSwitchDivider';
export { AssistantMessage } from './screen/messages/AssistantMessage';
export { ChatConversation } from './screen/messages/ChatConversation';
export { MessageFeedbackBar } from './screen/messages/MessageFeedbackBar';
export { UserMessage } from './screen/messages/UserMessage';
export { MarkdownMessage, QuintaraAccountProvider } from './text/MarkdownMessage';
