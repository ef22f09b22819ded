// Nothing opens an attachment yet. The root layout mounts these above all screens.

export const NativeImageLightboxHost = () => null;
export const NativeDocumentPreviewHost = () => null;

/** Tells the previews which app of the phone shows a document. */
export function installNativeAttachmentPreview() {}
