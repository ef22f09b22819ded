/*
 * Prepares a chat attachment for upload, either by filling a FormData or by encoding the multipart
 * body byte by byte. Both ways clean the file name first and send it twice, as the part's filename
 * and as a text field. The encoder also returns the content type, which must accompany its body
 * because it names the boundary.
 */
import { concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';

import { timeAndChance } from './timeAndChance';

export interface ChatAttachmentUpload {
  file?: Blob;
  /** Wins over `file`. */
  fileBytes?: Uint8Array | ArrayBuffer;
  fileName?: string;
  mimeType?: string;
  chatId?: string;
}

const ALLOWED_TYPES = [
  'image/jpeg',
  'image/png',
  'image/gif',
  'image/webp',
  'application/pdf',
  'text/plain',
  'text/markdown',
  'text/x-markdown',
];

/**
 * Parameters and case are dropped first: 'IMAGE/JPG; q=1' becomes image/jpg and then image/jpeg.
 * Types outside the list become application/octet-stream.
 */
export function sanitizeMultipartContentType(type?: string | null): string {
  const bare = (type ?? '').toLowerCase().split(';')[0]!.trim();
  if (bare === 'image/jpg') return 'image/jpeg';
  return ALLOWED_TYPES.includes(bare) ? bare : 'application/octet-stream';
}

/** A name that may stand unquoted in a header line. */
export function sanitizeMultipartFileName(name?: string | null): string {
  const last = (name ?? '').trim().split(/[\\/]/).at(-1) || 'file';
  // Without a dot the cut falls at the end, which leaves the whole name as stem and the extension
  // empty.
  const dot = last.includes('.') ? last.lastIndexOf('.') : last.length;
  const extension = last
    .slice(dot + 1)
    .replace(/[^A-Za-z0-9]/g, '')
    .slice(0, 8)
    .toLowerCase();
  // Underscores are outside the kept set, so they merge with neighbouring characters: 'Q3 __
  // "report"' becomes Q3_report_ and, trimmed, Q3_report. A stem with nothing left takes the time
  // instead.
  const stem =
    last
      .slice(0, dot)
      .replace(/[^A-Za-z0-9.-]+/g, '_')
      .replace(/^[._-]+|[._-]+$/g, '')
      .slice(0, 80) || `file_${Date.now().toString(36)}`;
  return extension ? `${stem}.${extension}` : stem;
}

export function appendChatAttachmentParts(
  form: FormData,
  { file, fileName, chatId }: ChatAttachmentUpload & { file: Blob },
) {
  const name = sanitizeMultipartFileName(fileName);
  form.append('file', file, name);
  form.append('fileName', name);
  if (chatId) form.append('chatId', chatId);
}

const randomBoundary = () => `VeltaAttach${timeAndChance()}`;

const lines = (...texts: string[]) => utf8ToBytes(texts.map((text) => `${text}\r\n`).join(''));

/** The whole request body, for platforms whose own forms cannot carry the bytes. */
export async function encodeChatAttachmentMultipart({
  file,
  fileBytes,
  fileName,
  mimeType,
  chatId,
}: ChatAttachmentUpload) {
  const bytes = fileBytes ?? (await file?.arrayBuffer());
  // An empty buffer is still an object and passes; only the lack of both sources throws.
  if (!bytes) throw new Error('encodeChatAttachmentMultipart: missing file/fileBytes');
  const boundary = randomBoundary();
  const name = sanitizeMultipartFileName(fileName);
  const disposition = (field: string) => `Content-Disposition: form-data; name="${field}"`;
  // The empty text makes the blank line that separates a part's headers from its value.
  const textPart = (field: string, value: string) => [`--${boundary}`, disposition(field), '', value];
  // The empty first text after the bytes ends the file's content with a line break; without it the
  // next boundary would run into the last byte.
  const body = concatBytes(
    lines(
      `--${boundary}`,
      `${disposition('file')}; filename="${name}"`,
      `Content-Type: ${sanitizeMultipartContentType(mimeType || file?.type)}`,
      '',
    ),
    new Uint8Array(bytes),
    lines('', ...textPart('fileName', name), ...(chatId ? textPart('chatId', chatId) : []), `--${boundary}--`),
  );
  return { body, contentType: `multipart/form-data; boundary=${boundary}` };
}
