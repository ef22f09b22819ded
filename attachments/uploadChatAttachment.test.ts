import { deviceFiles, type FileUpload } from '@/platform/deviceFiles';
import { muteConsole } from '@/service/testConsole';
import { answerCalls } from '@/service/testService';
import { clearAuthCredentials, setAuthCredentials } from '@/session/credentials';

import { uploadChatAttachment, uploadPickedFile } from './uploadChatAttachment';
import { messageForPerson, normalizeUploadError } from './uploadErrors';

const TOKEN = 'POST /storage/api/storage/token/oss';
const REGISTER = 'POST /bot/api/attachments';
const FILE = 'file:///picked/notes.md';
const CONTENT = 'content://picked/1';
const mapping = { bucket: 'files', endpoint: 'storage.example', folder: 'attach' };

let people = 0;
const signInAnother = () => setAuthCredentials({ token: 'token', userId: `user${++people}` });

/** `statuses` are the storage's answers in turn; after them it accepts. */
function play({ statuses = [] as (number | null)[], size = 5000, registered = undefined as object | undefined } = {}) {
  const files = new Set([FILE, CONTENT]);
  const puts: FileUpload[] = [];
  const registrations: unknown[] = [];
  Object.assign(deviceFiles, {
    cacheDirectory: () => 'file:///cache/',
    sizeOf: async (file) => (files.has(file) ? size : undefined),
    copy: async (_from, to) => void files.add(to),
    remove: async (file) => void files.delete(file),
    async upload(upload) {
      puts.push(upload);
      upload.onProgress(1250, 0);
      const [status = 200] = statuses.splice(0, 1);
      return status ? { status, body: 'x'.repeat(300) } : undefined;
    },
  } satisfies Partial<typeof deviceFiles>);
  const calls = answerCalls({
    [TOKEN]: () => ({ data: { accessKeySecret: 's', ddl: Date.now() + 1000, mappings: { veltaAttachment: mapping } } }),
    [REGISTER]: (body) => (registrations.push(body), registered ?? { data: { attachmentId: 'a1' } }),
  });
  return { files, puts, registrations, tokenRequests: () => calls.filter((call) => call === TOKEN).length };
}

const upload = (uri = FILE, more = {}) =>
  uploadChatAttachment({ source: { uri, name: 'notes.md', mimeType: 'text/plain', size: 0 }, ...more });

beforeEach(() => {
  muteConsole({ errors: true });
  jest.useFakeTimers();
  signInAnother();
});

test('stores the file under its settled type and measured size, and registers it', async () => {
  const { puts, registrations } = play();
  const onProgress = jest.fn();
  await expect(upload(FILE, { onProgress })).resolves.toEqual({ attachmentId: 'a1' });
  await upload(FILE, { chatId: 'c1' });
  expect(puts[0]).toMatchObject({ file: FILE, contentType: 'text/markdown' });
  const objectKey = expect.stringMatching(/^attach\/user\d+\/.+\.md$/);
  const registration = { objectKey, fileName: 'notes.md', mimeType: 'text/markdown', size: 5000 };
  expect(registrations).toEqual([registration, { ...registration, chatId: 'c1' }]);
  expect(onProgress.mock.calls.flat()).toEqual([25, 100, 100]);
});

test('one token serves one person until its deadline', async () => {
  const { tokenRequests } = play();
  await Promise.all([upload(), upload()]);
  await upload();
  expect(tokenRequests()).toBe(1);
  jest.advanceTimersByTime(1000);
  await upload();
  signInAnother();
  await upload();
  expect(tokenRequests()).toBe(3);
});

test.each([
  [FILE, [500], 2, undefined],
  [FILE, [500, 403], 2, `OSS 上传失败: 403 ${'x'.repeat(200)}`],
  [CONTENT, [], 1, undefined],
  [CONTENT, [null], 1, '上传已取消'],
])(
  '%s answered with %j is sent %i times, last from a copy that is gone afterwards',
  async (uri, statuses, tries, text) => {
    const { puts, files } = play({ statuses: [...statuses] });
    const failure = await upload(uri).then(
      () => undefined,
      (error: Error) => error.message,
    );
    expect(failure).toBe(text);
    expect(puts.map(({ url }) => url)).toEqual(Array(tries).fill(puts[0]?.url));
    expect(puts.at(-1)?.file).toMatch(/^file:\/\/\/cache\/velta-oss-\d+-\w+$/);
    expect([...files]).toEqual([FILE, CONTENT]);
  },
);

describe('a document in a cloud drive', () => {
  const onCopied = jest.fn();
  const source = { uri: CONTENT, name: 'notes.md', mimeType: 'text/plain', size: 0 };
  const pick = () => uploadPickedFile({ source, onCopied }).catch((error: Error) => error.message);
  const deliver = (statuses: number[], during: () => void = () => {}) => {
    const phone = play({ statuses });
    const copy = jest.spyOn(deviceFiles, 'copy').mockImplementation(async (_from, to) => {
      phone.files.add(to);
      during();
    });
    return { ...phone, copy };
  };

  test('is read once, and its copy stays for previews and later tries', async () => {
    const { puts, copy, files } = deliver([500]);
    expect(await pick()).toEqual({ attachmentId: 'a1' });
    expect(puts).toHaveLength(2);
    expect(copy.mock.calls.filter(([from]) => from === CONTENT)).toHaveLength(1);
    const kept = expect.stringMatching(/velta-oss-.*\.md$/);
    expect([...files]).toEqual([FILE, CONTENT, kept]);
    expect(onCopied.mock.calls).toEqual([[kept]]);
  });

  test.each([
    [
      'the drive fails',
      '无法读取本地文件',
      () => {
        throw new Error('java.io.FileNotFoundException');
      },
    ],
    ['somebody else has signed in meanwhile', '上传已取消', signInAnother],
  ])('stays there when %s', async (_what, text, during) => {
    const { puts, files } = deliver([], during);
    expect(await pick()).toBe(text);
    expect(puts).toEqual([]);
    expect([...files]).toEqual([FILE, CONTENT]);
  });
});

test.each([
  [{ code: 'ATTACHMENT_EXPIRED', message: 'late' }, 'late', 'ATTACHMENT_EXPIRED'],
  [{ code: '500', errorCode: 'ATTACHMENT_FORBIDDEN' }, '附件登记失败', 'ATTACHMENT_FORBIDDEN'],
  [{ data: { displayName: 'no id' }, message: 'success' }, '附件登记失败', undefined],
])('the registration %j fails the upload', async (registered, message, code) => {
  play({ registered });
  await expect(upload()).rejects.toMatchObject({ message, ...(code && { code }) });
});

test("a card's fields of the wrong kind give way to the file's own", async () => {
  play({ registered: { data: { attachmentId: 'a1', displayName: { a: 1 }, mimeType: 7, size: 'seven' } } });
  expect(await upload()).toEqual({
    attachmentId: 'a1',
    displayName: 'notes.md',
    mimeType: 'text/markdown',
    size: 5000,
  });
});

test.each([
  [{ statuses: [500, 403] }, `OSS 上传失败: 403 ${'x'.repeat(200)}`],
  [{ registered: '<html>502 notes.md</html>' as unknown as object }, '附件登记失败'],
  [{ registered: { code: 7, message: 'notes.md has too many pages' } }, 'notes.md has too many pages'],
  [{ registered: { code: 7, message: '<Error>notes.md</Error>' } }, undefined],
  [{ registered: { code: 200, message: 'success' } }, '附件登记失败'],
  [{ size: 0 }, '文件是空的，请重新选择'],
])('after %j the person reads %s, and the log names no file', async (storage, text) => {
  const lines = (['log', 'warn', 'error'] as const).map((level) => jest.spyOn(console, level).mock.calls);
  play(storage);
  const error: unknown = await upload().catch((failure: unknown) => failure);
  expect(messageForPerson(error)).toBe(text);
  expect(JSON.stringify(lines)).toContain('upload threw');
  expect(JSON.stringify(lines)).not.toMatch(/notes|attach\/|file:/);
});

test('asks for no token for an empty file or for nobody', async () => {
  const { tokenRequests } = play({ size: 0 });
  await expect(upload()).rejects.toThrow('文件是空的，请重新选择');
  clearAuthCredentials();
  await expect(upload()).rejects.toThrow('请先登录后再上传附件');
  expect(tokenRequests()).toBe(0);
});

test('registers nothing for the next person', async () => {
  const { registrations } = play();
  await expect(upload(FILE, { onProgress: signInAnother })).rejects.toThrow('上传已取消');
  expect(registrations).toEqual([]);
});

test.each([
  [{ message: '[object Object]', error: 'full', code: 7 }, 'full', '7', true],
  [{ status: 1 }, '{"status":1}', undefined, false],
  [{ message: 'too late', code: 7 }, 'too late', '7', true],
  [{ message: 'no route' }, 'no route', undefined, true],
  [{ message: 'STORAGE_UNAVAILABLE', code: 7 }, 'STORAGE_UNAVAILABLE', '7', false],
  ['<html>', '"<html>"', undefined, false],
  [new TypeError('Failed to fetch'), 'Failed to fetch', undefined, true],
  [{}, '上传失败', undefined, true],
])('%j becomes an error', (thrown, message, code, isForPeople) => {
  const error = normalizeUploadError(thrown);
  expect([error.message, error.code]).toEqual([message, code]);
  expect(messageForPerson(error)).toBe(isForPeople ? message : undefined);
});
