/**
 * Holds the rules for attachments: limits, accepted types, preview kinds and the texts for the
 * user. Pickers report types unreliably, so a type is first settled from the report and the file
 * name, and the preview kind is then chosen from the result. Validation works on the type it is
 * given and does not look at the name. Nothing here keeps state, so the functions can be called in
 * any order.
 */
export const ATTACHMENT_MAX_COUNT = 10;
export const ATTACHMENT_IMAGE_MAX_BYTES = 20 * 1024 * 1024;
export const ATTACHMENT_DOCUMENT_MAX_BYTES = 50 * 1024 * 1024;
export const ATTACHMENT_PDF_MAX_BYTES = ATTACHMENT_DOCUMENT_MAX_BYTES;

export const ATTACHMENT_PDF_MIME = 'application/pdf';
export const ATTACHMENT_TEXT_MIME = 'text/plain';
export const ATTACHMENT_MARKDOWN_MIME = 'text/markdown';
export const ATTACHMENT_IMAGE_MIME: ReadonlySet<string> = new Set([
  'image/jpeg',
  'image/jpg',
  'image/png',
  'image/gif',
  'image/webp',
]);
/**
 * Also the source of the set below: a type added here is accepted by the validation too.
 */
export const ATTACHMENT_DOCUMENT_PICKER_TYPES: readonly string[] = [
  ATTACHMENT_PDF_MIME,
  ATTACHMENT_TEXT_MIME,
  ATTACHMENT_MARKDOWN_MIME,
  'text/x-markdown',
];
export const ATTACHMENT_DOCUMENT_MIME: ReadonlySet<string> = new Set(ATTACHMENT_DOCUMENT_PICKER_TYPES);

/** What the file fields of a browser accept. */
export const ATTACHMENT_FILE_ACCEPT =
  'application/pdf,.pdf,text/plain,.txt,text/markdown,text/x-markdown,.md,.markdown';
/**
 * Written out by hand, not built from the sets above, so a new type has to be added here as well.
 */
export const ATTACHMENT_ACCEPT =
  'image/jpeg,image/png,image/gif,image/webp,application/pdf,text/plain,text/markdown,.jpg,.jpeg,.png,.gif,.webp,.pdf,.txt,.md,.markdown';

/** What pickers report when they cannot name the type. */
const GENERIC_MIME = new Set([
  '',
  'application/octet-stream',
  'application/x-octet-stream',
  'binary/octet-stream',
  'application/x-pdf',
]);

/**
 * The patterns know lower case only, so the name must be lower-cased first. HEIC and HEIF names
 * count as JPEG.
 */
const MIME_BY_ENDING: [RegExp, string][] = [
  [/\.pdf$/, ATTACHMENT_PDF_MIME],
  [/\.txt$/, ATTACHMENT_TEXT_MIME],
  [/\.(?:md|markdown)$/, ATTACHMENT_MARKDOWN_MIME],
  [/\.png$/, 'image/png'],
  [/\.gif$/, 'image/gif'],
  [/\.webp$/, 'image/webp'],
  [/\.(?:jpe?g|hei[cf])$/, 'image/jpeg'],
];

export type AttachmentPreviewKind = 'image' | 'pdf' | 'text' | 'unsupported';

/**
 * The code and the message exist only once ok has been found false.
 */
type AttachmentValidation =
  | { ok: true }
  | {
      ok: false;
      code: 'ATTACHMENT_UNSUPPORTED_TYPE' | 'ATTACHMENT_TOO_MANY' | 'ATTACHMENT_TOO_LARGE';
      message: string;
    };

type MaybeText = string | null | undefined;

/** The type without its parameters, in lower case. */
const bareMime = (type: MaybeText) => (type ?? '').toLowerCase().split(';', 1)[0]!.trim();

/**
 * The image and PDF checks compare the whole text, so a type with parameters does not match them.
 * The document check drops parameters: 'text/plain; charset=utf-8' counts as a document.
 */
export const isImageMime = (type: MaybeText) => ATTACHMENT_IMAGE_MIME.has((type ?? '').toLowerCase());
export const isPdfMime = (type: MaybeText) => (type ?? '').toLowerCase() === ATTACHMENT_PDF_MIME;
export const isDocumentMime = (type: MaybeText) => ATTACHMENT_DOCUMENT_MIME.has(bareMime(type));
export const isSupportedAttachmentMime = (type: MaybeText) => isImageMime(type) || isDocumentMime(type);
export const isDocumentFileName = (name: MaybeText) => /\.(?:pdf|txt|md|markdown)$/i.test(name ?? '');

/**
 * Gives an empty string, not undefined, for a missing name or an unknown ending.
 */
export function guessMimeFromName(name: MaybeText): string {
  const lowerCased = (name ?? '').toLowerCase();
  return MIME_BY_ENDING.find(([ending]) => ending.test(lowerCased))?.[1] ?? '';
}

/** Settles a file's type from what the picker reports and from the file name. */
export function resolveAttachmentMime(reportedType: MaybeText, fileName: MaybeText): string {
  const byName = guessMimeFromName(fileName);
  const reported = bareMime(reportedType);
  // These three are rewritten before the general checks, whatever the name says.
  if (reported === 'image/heic' || reported === 'image/heif') return 'image/jpeg';
  if (reported === 'application/x-pdf') return ATTACHMENT_PDF_MIME;
  if (reported === 'text/x-markdown') return ATTACHMENT_MARKDOWN_MIME;
  // Plain text is vague as well, because Markdown files are often reported that way.
  const isVague = reported === ATTACHMENT_TEXT_MIME || GENERIC_MIME.has(reported);
  // Must come before the next line, which would accept text/plain for 'notes.md' as it stands.
  if (byName === ATTACHMENT_MARKDOWN_MIME && isVague) return byName;
  if (isSupportedAttachmentMime(reported)) return reported;
  // For a generic or unsupported type the name decides. If it does not help, an unsupported type
  // is kept so that validation can refuse it, and a generic one becomes empty.
  return byName || (GENERIC_MIME.has(reported) ? '' : reported);
}

export function getAttachmentPreviewKind(type: MaybeText, fileName: MaybeText): AttachmentPreviewKind {
  const mime = resolveAttachmentMime(type, fileName);
  if (isImageMime(mime)) return 'image';
  // The name is asked too, since text/plain for 'a.pdf' is a supported type and stays settled as
  // text.
  if (isPdfMime(mime) || /\.pdf$/i.test(fileName ?? '')) return 'pdf';
  // PDFs have been taken out by now, so the documents that remain are shown as text.
  return isDocumentMime(mime) || isDocumentFileName(fileName) ? 'text' : 'unsupported';
}

/**
 * Has to match at the start, and data addresses pass for images only: 'data:text/html,x' is
 * refused. A missing address is tested as empty text and fails.
 */
const SAFE_ADDRESS = /^(?:https?:\/\/|blob:|file:\/\/|content:\/\/|ph:\/\/|wxfile:\/\/|weixin:\/\/|data:image\/)/i;

export const isSafeAttachmentPreviewUrl = (address: MaybeText) => SAFE_ADDRESS.test(address?.trim() ?? '');

export const canPreviewAttachment = (type: MaybeText, fileName: MaybeText, address: MaybeText) =>
  isSafeAttachmentPreviewUrl(address) && getAttachmentPreviewKind(type, fileName) !== 'unsupported';

export const TOO_MANY_ATTACHMENTS = `单条消息最多 ${ATTACHMENT_MAX_COUNT} 个附件`;

/** Checks a picked file; `currentCount` is the number of attachments that the composer already holds. */
export function validateAttachmentFile({
  mimeType,
  size,
  currentCount,
}: {
  mimeType: MaybeText;
  size: number;
  currentCount: number;
}): AttachmentValidation {
  // The first broken rule is the one reported: type, then count, then size.
  if (!isSupportedAttachmentMime(mimeType)) {
    const message = '仅支持图片（jpg/png/gif/webp）和 PDF / TXT / MD';
    return { ok: false, code: 'ATTACHMENT_UNSUPPORTED_TYPE', message };
  }
  // The picked file is not yet counted: with 9 held it becomes the tenth and passes, with 10 it is
  // refused.
  if (currentCount >= ATTACHMENT_MAX_COUNT) {
    return { ok: false, code: 'ATTACHMENT_TOO_MANY', message: TOO_MANY_ATTACHMENTS };
  }
  // Exactly 20 MB still passes. No type is in both sets, so at most one of the two size limits
  // applies.
  if (isImageMime(mimeType) && size > ATTACHMENT_IMAGE_MAX_BYTES) {
    return { ok: false, code: 'ATTACHMENT_TOO_LARGE', message: '图片不能超过 20MB，请压缩后重试' };
  }
  if (isDocumentMime(mimeType) && size > ATTACHMENT_DOCUMENT_MAX_BYTES) {
    return { ok: false, code: 'ATTACHMENT_TOO_LARGE', message: '文件不能超过 50MB，请拆分后重试' };
  }
  return { ok: true };
}

const FAILED = '上传或解析失败，请重试或换一个更清晰的文件';
/**
 * A listed code wins over the server's message. For other codes the message is used, and an empty
 * one gives way to the general text.
 */
const API_ERRORS = new Map([
  ['ATTACHMENT_UNSUPPORTED_TYPE', '仅支持图片和 PDF / TXT / MD'],
  ['ATTACHMENT_TOO_LARGE', '文件过大，请压缩或换一个文件'],
  ['ATTACHMENT_TOO_MANY', TOO_MANY_ATTACHMENTS],
  ['ATTACHMENT_INVALID_OBJECT_KEY', '附件路径无效，请重新上传'],
  ['ATTACHMENT_NOT_FOUND', '附件已过期或不存在，请重新上传'],
  ['ATTACHMENT_SIZE_MISMATCH', '文件大小校验失败，请重新上传'],
  ['ATTACHMENT_ETAG_MISMATCH', '文件校验失败，请重新上传'],
  ['ATTACHMENT_EXPIRED', '附件已过期，请重新上传'],
  ['ATTACHMENT_FORBIDDEN', '附件属于其他会话，请在当前会话重新上传'],
  ['ATTACHMENT_UPLOAD_FAILED', FAILED],
  ['ATTACHMENT_ANALYSIS_FAILED', FAILED],
]);

/** The text for a failed upload or registration. */
export const mapAttachmentApiError = (code: MaybeText, message?: MaybeText): string =>
  API_ERRORS.get(code ?? '') ?? (message || '上传失败，请稍后重试');

/**
 * Stays at 0 when more than the limit are already held.
 */
export const remainingAttachmentSlots = (count: number) => Math.max(0, ATTACHMENT_MAX_COUNT - count);

export function attachmentUploadPercent(sent: number, total: number): number | undefined {
  // An unknown or zero total gives undefined, so the caller can tell no progress from 0 percent.
  if (!Number.isFinite(sent) || !Number.isFinite(total) || total <= 0 || sent < 0) return undefined;
  // Rounding can reach 100 early: 999 of 1000 bytes give 99.9 and thus 100.
  return Math.min(100, Math.round((sent / total) * 100));
}

/** With one decimal, a tie going up. */
const inUnits = (bytes: number, unit: number) => (Math.round((bytes * 10) / unit) / 10).toFixed(1);

export function formatAttachmentSize(bytes: number): string {
  if (bytes < 1024) return `${bytes} B`;
  // 1536 bytes give 15 tenths, written as 1.5 KB.
  if (bytes < 1024 * 1024) return `${inUnits(bytes, 1024)} KB`;
  return `${inUnits(bytes, 1024 * 1024)} MB`;
}
