/*
 * Pins down the attachment rules with tables: how a type is settled, which files are accepted,
 * which preview addresses pass, and how sizes, progress and errors are written. The rows sit
 * mostly on borders, where a changed comparison or order of checks would show.
 */
import {
  attachmentUploadPercent,
  formatAttachmentSize,
  getAttachmentPreviewKind,
  isSafeAttachmentPreviewUrl,
  mapAttachmentApiError,
  resolveAttachmentMime,
  validateAttachmentFile,
} from './rules';

// Plain text gives way to a '.md' name, but a reported PDF does not. An unknown type such as
// video/mp4 is kept, while a generic one without a helpful name becomes empty.
test.each([
  ['image/heic', 'a', 'image/jpeg'],
  ['application/octet-stream', 'A.HEIC', 'image/jpeg'],
  ['text/plain; charset=utf-8', 'notes.md', 'text/markdown'],
  [undefined, 'notes.markdown', 'text/markdown'],
  ['application/pdf', 'notes.md', 'application/pdf'],
  ['video/mp4', 'a.mp4', 'video/mp4'],
  ['binary/octet-stream', 'a.bin', ''],
])('settles the type %j of the file %j as %j', (reported, name, mime) => {
  expect(resolveAttachmentMime(reported, name)).toBe(mime);
});

const MB = 1024 * 1024;
// The second row breaks two rules and expects the count to be reported first. A file of exactly
// the largest size passes.
test.each([
  ['video/mp4', 1, 10, 'ATTACHMENT_UNSUPPORTED_TYPE'],
  ['image/png', 30 * MB, 10, 'ATTACHMENT_TOO_MANY'],
  ['image/png', 20 * MB, 9, undefined],
  ['image/png', 20 * MB + 1, 9, 'ATTACHMENT_TOO_LARGE'],
  ['application/pdf', 50 * MB, 0, undefined],
  ['application/pdf', 50 * MB + 1, 0, 'ATTACHMENT_TOO_LARGE'],
])('checks a file of type %s with %d bytes beside %d others: %s', (mimeType, size, currentCount, code) => {
  expect(validateAttachmentFile({ mimeType, size, currentCount })).toMatchObject(
    code ? { ok: false, code } : { ok: true },
  );
});

test.each([
  [' HTTPS://a.co/x.png ', true],
  ['data:image/png;base64,AA', true],
  ['data:text/html,x', false],
  ['javascript:alert(1)', false],
  ['ftp://a.co', false],
  [undefined, false],
])('takes the preview address %j for safe: %s', (address, isSafe) => {
  expect(isSafeAttachmentPreviewUrl(address)).toBe(isSafe);
});

test('writes sizes, percentages, kinds and errors', () => {
  // The unit is chosen before rounding, so one byte below a megabyte reads 1024.0 KB.
  expect([1023, 1024, MB - 1, MB].map(formatAttachmentSize)).toEqual(['1023 B', '1.0 KB', '1024.0 KB', '1.0 MB']);
  expect(
    [
      [1, 3],
      [150, 100],
      [1, 0],
    ].map(([sent, total]) => attachmentUploadPercent(sent!, total!)),
  ).toEqual([33, 100, undefined]);
  expect(getAttachmentPreviewKind('application/octet-stream', 'a.TXT')).toBe('text');
  expect(mapAttachmentApiError('other', '')).toBe('上传失败，请稍后重试');
});
