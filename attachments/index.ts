// The attachment views in one place, for outsiders. It leads to all of them: what the start needs imports the
// single files.
export { AttachmentDocumentPreview } from './preview/AttachmentDocumentPreview';
export { AttachmentImageLightbox } from './preview/AttachmentImageLightbox';
export {
  ChatAttachLightbox,
  NativeDocumentPreviewHost,
  NativeImageLightboxHost,
  NativeTextPreviewHost,
} from './preview/previewHosts';
export {
  closeNativeDocumentPreview,
  closeNativeImageLightbox,
  closeNativeTextPreview,
  openNativeAttachmentPreview,
  openNativeDocumentPreview,
  openNativeImageLightbox,
  openNativePdfExternally,
  openNativeTextPreview,
  setNativeAttachmentPdfOpener,
} from './previews';
export { ChatAttachButton } from './views/ChatAttachButton';
export { ChatAttachmentPreviewRow } from './views/ChatAttachmentPreviewRow';
export { ChatAttachOverlay } from './views/ChatAttachOverlay';
export { ChatAttachAlbumCard, ChatAttachCameraCard, ChatAttachFileCard } from './views/optionCards';
