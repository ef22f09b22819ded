/** A registered attachment, as the service returns it and as questions carry it. */
export interface AttachmentCard {
  attachmentId: string;
  displayName: string;
  mimeType: string;
  size: number;
  previewUrl?: string;
}

/** How a question names one of its attachments. */
export interface AttachmentRef {
  attachmentId: string;
}
