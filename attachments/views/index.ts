// What a composer needs to take attachments, for outsiders.
export { ChatAttachLightbox } from '../preview/previewHosts';
export { useChatAttachments } from '../useChatAttachments';
export { ChatAttachButton } from './ChatAttachButton';
export { ChatAttachmentPreviewRow } from './ChatAttachmentPreviewRow';
export { ChatAttachOverlay } from './ChatAttachOverlay';
