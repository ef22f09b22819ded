import { renderHook } from '@testing-library/react-native';

import { useOSSUpload } from './useOSSUpload';

const mapping = { bucket: 'pics', endpoint: 'storage.example', folder: '/avatar/', cdn: { Global: 'cdn.example' } };
const FILE = { uri: 'file:///cache/me.PNG' };

function playStorage() {
  const storage = {
    token: {
      code: 0,
      data: { accessKeySecret: 's', ddl: Date.now() + 60_000, mappings: { avatar: mapping } },
    } as object,
    tokenRequests: 0,
    readable: true,
    putStatus: 200,
    puts: [] as RequestInit[],
  };
  globalThis.fetch = jest.fn(async (url: string, init: RequestInit = {}) => {
    if (url.startsWith('file:')) return { ok: storage.readable, arrayBuffer: async () => Uint8Array.of(1, 2).buffer };
    if (init.method === 'PUT') {
      storage.puts.push(init);
      return { status: storage.putStatus, text: async () => 'x'.repeat(500) };
    }
    storage.tokenRequests += 1;
    return { status: 200, text: async () => JSON.stringify(storage.token) };
  }) as unknown as typeof fetch;
  return storage;
}

const mount = (key = 'avatar') => renderHook(() => useOSSUpload(key)).result.current.upload;

test('stores plain bytes, with one token for each screen until its deadline', async () => {
  jest.useFakeTimers();
  const storage = playStorage();
  const upload = mount();
  const [unnamed, named] = await Promise.all([upload(FILE), upload({ ...FILE, type: 'image/webp', name: 'me' })]);
  expect(unnamed.url).toMatch(/^https:\/\/cdn\.example\/avatar\/[\w-]+\.png$/);
  expect(named).toEqual({ url: 'https://cdn.example/avatar/me', objectPath: 'avatar/me' });
  expect(storage.puts).toMatchObject([
    { headers: { 'Content-Type': 'image/png' }, body: Uint8Array.of(1, 2) },
    { headers: { 'Content-Type': 'image/webp' } },
  ]);
  await upload(FILE);
  expect(storage.tokenRequests).toBe(1);
  await mount()(FILE);
  expect(storage.tokenRequests).toBe(2);
  jest.advanceTimersByTime(60_000);
  await upload(FILE);
  expect(storage.tokenRequests).toBe(3);
});

test('names each failure, and asks again after a refused token', async () => {
  const storage = playStorage();
  const upload = mount();
  const { token } = storage;
  storage.token = { code: 7, message: 'no quota' };
  await expect(upload(FILE)).rejects.toThrow('no quota');
  storage.token = { code: 200 };
  await expect(upload(FILE)).rejects.toThrow('获取 OSS 配置失败');
  Object.assign(storage, { token, readable: false });
  await expect(mount('banner')(FILE)).rejects.toThrow('OSS mapping "banner" 不存在');
  await expect(upload(FILE)).rejects.toThrow('读取本地文件失败');
  Object.assign(storage, { readable: true, putStatus: 403 });
  await expect(upload(FILE)).rejects.toThrow(/^上传失败: 403 x{200}$/);
});
