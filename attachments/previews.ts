/** A file as the previews show it. */
export interface AttachmentPreviewItem {
  url: string;
  displayName: string;
  mimeType: string;
  size?: number;
  kind?: 'pdf' | 'text';
}

// There is no preview yet: a press on an attachment has no effect.

export function openNativeImageLightbox(_address: string) {}
export function closeNativeImageLightbox() {}

/** Resolves with the kind of preview that was opened. */
export const openNativeAttachmentPreview = async (
  _item: AttachmentPreviewItem,
): Promise<'image' | 'pdf' | 'text' | null> => null;
