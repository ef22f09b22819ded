import { createHmac } from 'node:crypto';

import {
  buildOssSignedPutUrl,
  buildVeltaAttachmentObjectKey,
  normalizeOssEtag,
  resolveOssMimeExtension,
} from './objectStorage';

test.each(['storage.example', 'https://storage.example'])(
  'signs the plain resource and encodes the query: %s',
  (endpoint) => {
    jest.useFakeTimers({ now: 1_000_999 });
    const token = { accessKeyId: 'STS.a', accessKeySecret: 'secret', securityToken: 'a+b/==', ddl: 0, mappings: {} };
    const mapping = { bucket: 'pics', endpoint, folder: '', cdn: { Global: '' } };
    const put = { token, mapping, objectKey: 'avatar/图.png', mimeType: 'image/png' };
    const signature = createHmac('sha1', 'secret')
      .update('PUT\n\nimage/png\n4600\n/pics/avatar/图.png?security-token=a+b/==')
      .digest('base64');
    expect(buildOssSignedPutUrl(put)).toBe(
      `https://pics.storage.example/avatar/图.png?OSSAccessKeyId=STS.a&Expires=4600&Signature=${encodeURIComponent(signature)}&security-token=a%2Bb%2F%3D%3D`,
    );
    expect(buildOssSignedPutUrl({ ...put, expiresInSec: 60 })).toContain('&Expires=1060&');
    const local = { ...mapping, endpoint: 'localhost:8080' };
    expect(buildOssSignedPutUrl({ ...put, mapping: local })).toContain('https://localhost:8080/avatar/图.png?');
  },
);

test("an attachment's key is fresh and stays inside its user's folder", () => {
  const parts = { folder: '//attach/', userId: ' 4/2\\ ', mimeType: 'image/png' };
  expect(buildVeltaAttachmentObjectKey(parts)).toMatch(/^attach\/42\/[0-9a-f-]{36}\.png$/);
  expect(buildVeltaAttachmentObjectKey(parts)).not.toBe(buildVeltaAttachmentObjectKey(parts));
  for (const lack of [{ folder: '/' }, { userId: ' / ' }, { userId: null }]) {
    expect(() => buildVeltaAttachmentObjectKey({ ...parts, ...lack })).toThrow('OSS objectKey 缺少 folder 或 userId');
  }
});

test.each([
  ['text/plain', 'notes.MARKDOWN', 'md'],
  ['application/pdf', 'notes.md', 'pdf'],
  ['IMAGE/JPG', 'a.png', 'jpg'],
  [undefined, 'a.jpeg', 'jpg'],
  ['text/plain; charset=utf-8', 'a.txt', 'txt'],
  [undefined, 'readme', 'bin'],
  ['image/heic', undefined, 'bin'],
])('type %s and name %s give the extension %s', (type, name, extension) => {
  expect(resolveOssMimeExtension(type, name)).toBe(extension);
});

test('an ETag loses its quotes', () => {
  expect([' "AB" ', '""', '', undefined].map(normalizeOssEtag)).toEqual(['AB', undefined, undefined, undefined]);
});
