/*
 * Decides how an attachment is shown and holds what is open. Pictures and texts go into two small
 * stores, which the mounted hosts read through hooks; PDFs go to a registered opener, or to the
 * link opener when there is none. Openers check the address before they act, and closing sets the
 * store back to null. Since the state lives outside React, any code can open or close a preview.
 */
import { create } from 'zustand';

import { openLink } from '@/platform/links';

import { canPreviewAttachment, getAttachmentPreviewKind, isSafeAttachmentPreviewUrl } from './rules';
import { kindOfError } from './uploadErrors';

/** A file as the previews show it. */
export interface AttachmentPreviewItem {
  url: string;
  displayName: string;
  mimeType: string;
  size?: number;
  kind?: 'pdf' | 'text';
}

/** Hands a file to another app; resolves when the attempt is over. */
type DocumentOpener = (item: AttachmentPreviewItem) => void | Promise<void>;

export const PREVIEW_LOG = '[NativeAttachPreview]';

const useLightboxStore = create<{ address: string | null }>()(() => ({ address: null }));
const usePreviewStore = create<{ item: AttachmentPreviewItem | null }>()(() => ({ item: null }));
/**
 * Not part of a store: setting it draws nothing again, and it is read at the moment a file is
 * opened.
 */
let documentOpener: DocumentOpener | null = null;

export const useNativeImageLightboxUri = () => useLightboxStore().address;

/**
 * A refused address changes nothing, so a picture that is already open stays.
 */
export function openNativeImageLightbox(address: string) {
  if (isSafeAttachmentPreviewUrl(address)) useLightboxStore.setState({ address });
}

export function closeNativeImageLightbox() {
  // Setting null again would still notify the subscribers, as each update makes a new state
  // object.
  if (useLightboxStore.getState().address) useLightboxStore.setState({ address: null });
}

export const useNativeDocumentPreviewItem = () => usePreviewStore().item;
export const useNativeTextPreviewItem = useNativeDocumentPreviewItem;

export function openNativeDocumentPreview(item: AttachmentPreviewItem) {
  if (isSafeAttachmentPreviewUrl(item.url)) usePreviewStore.setState({ item });
}

/**
 * Overrides a kind that the item already carries, and leaves the caller's object unchanged.
 */
export const openNativeTextPreview = (item: AttachmentPreviewItem) =>
  openNativeDocumentPreview({ ...item, kind: 'text' });

export function closeNativeDocumentPreview() {
  if (usePreviewStore.getState().item) usePreviewStore.setState({ item: null });
}
export const closeNativeTextPreview = closeNativeDocumentPreview;

export function closePreviews() {
  closeNativeImageLightbox();
  closeNativeDocumentPreview();
}

export function setNativeAttachmentPdfOpener(opener: DocumentOpener | null) {
  documentOpener = opener;
}

export const getNativeAttachmentPdfOpener = () => documentOpener;

/** Neither the file's name nor where it is stored. */
const forLog = ({ mimeType, url }: AttachmentPreviewItem) => ({ mimeType, scheme: url?.split(':', 1)[0] });

/** Leaves the app with the file. Never rejects. */
export async function openNativePdfExternally(item: AttachmentPreviewItem): Promise<void> {
  console.log(PREVIEW_LOG, 'open externally', { ...forLog(item), hasOpener: Boolean(documentOpener) });
  // Checked before either way out, so a registered opener does not receive a refused address.
  if (!isSafeAttachmentPreviewUrl(item.url)) return console.warn(PREVIEW_LOG, 'unsafe address');
  try {
    // The await keeps a rejected opener inside this try; a plain return of its promise would let
    // the error out.
    await (documentOpener ? documentOpener(item) : openLink(item.url));
  } catch (error) {
    console.warn(PREVIEW_LOG, 'open externally failed', kindOfError(error));
  }
}

/** Resolves with the kind of preview that was opened. Never rejects. */
export async function openNativeAttachmentPreview(
  item: AttachmentPreviewItem,
): Promise<'image' | 'pdf' | 'text' | null> {
  try {
    console.log(PREVIEW_LOG, 'open', forLog(item));
    // Covers the address too, so the openers below do not silently refuse an item whose kind is
    // then returned.
    if (!canPreviewAttachment(item.mimeType, item.displayName, item.url)) {
      console.warn(PREVIEW_LOG, 'cannot be previewed');
      return null;
    }
    const kind = getAttachmentPreviewKind(item.mimeType, item.displayName);
    if (kind === 'image') openNativeImageLightbox(item.url);
    else if (kind === 'pdf') await openNativePdfExternally(item);
    else if (kind === 'text') openNativeTextPreview(item);
    else return null;
    // For a PDF this says that the attempt is over, not that an app has shown it: errors of the
    // opener are logged and swallowed.
    return kind;
  } catch (error) {
    console.warn(PREVIEW_LOG, 'open failed', kindOfError(error));
    return null;
  }
}
