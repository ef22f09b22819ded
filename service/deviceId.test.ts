const secure = new Map<string, string>();
const plain = new Map<string, string>();
let broken: string[] = [];

function storage(name: string, items: Map<string, string>) {
  const unless = (operation: string) => {
    if (broken.includes(`${name} ${operation}`)) throw new Error(`${operation} failed`);
  };
  return {
    get: jest.fn(async (key: string) => {
      unless('read');
      return items.get(key) ?? null;
    }),
    set: jest.fn(async (key: string, value: string) => {
      unless('write');
      items.set(key, value);
    }),
  };
}
const mockSecure = storage('secure', secure);
const mockPlain = storage('plain', plain);

jest.mock('expo-secure-store', () => ({ getItemAsync: mockSecure.get, setItemAsync: mockSecure.set }));
jest.mock('@react-native-async-storage/async-storage', () => ({ getItem: mockPlain.get, setItem: mockPlain.set }));

const SECURE_KEY = 'velta_native_device_id';
const LEGACY_KEY = '@velta_native/deviceId';
let ids: typeof import('./deviceId');

beforeEach(() => {
  secure.clear();
  plain.clear();
  broken = [];
  mockSecure.get.mockClear();
  jest.spyOn(console, 'warn').mockImplementation(() => {});
  jest.isolateModules(() => {
    ids = require('./deviceId');
  });
});

test('callers that come first together get one stored id', async () => {
  expect(await ids.readDeviceId()).toBeNull();
  const created = await Promise.all([ids.getOrCreateDeviceId(), ids.getOrCreateDeviceId(), ids.getOrCreateDeviceId()]);
  expect(created[0]).toMatch(/^[\w-]{21}$/);
  expect(new Set([...created, secure.get(SECURE_KEY), plain.get(LEGACY_KEY)]).size).toBe(1);
  mockSecure.get.mockClear();
  expect(await ids.getOrCreateDeviceId()).toBe(created[0]);
  expect(mockSecure.get).not.toHaveBeenCalled();
});

test('the id of an older installation moves into the secure store', async () => {
  secure.set(SECURE_KEY, '  ');
  plain.set(LEGACY_KEY, ' old-id ');
  expect(await ids.getAuthoritativeDeviceId()).toBe('old-id');
  expect([secure.get(SECURE_KEY), plain.get(LEGACY_KEY)]).toEqual(['old-id', ' old-id ']);
});

test('an id that cannot be read is not replaced', async () => {
  broken = ['secure read'];
  const temporary = await ids.getOrCreateDeviceId();
  expect(temporary).toMatch(/^tmp-[\w-]{21}$/);
  expect(await ids.getOrCreateDeviceId()).toBe(temporary);
  expect(ids.getLastSentDeviceId()).toBe(temporary);
  expect(secure.size + plain.size).toBe(0);

  broken = [];
  secure.set(SECURE_KEY, 'kept');
  expect(await ids.getOrCreateDeviceId()).toBe('kept');
});

test('a new id is good as soon as one of the two places keeps it', async () => {
  broken = ['secure write', 'plain write'];
  expect(await ids.getOrCreateDeviceId()).toMatch(/^tmp-/);
  broken = ['secure write'];
  const id = await ids.getOrCreateDeviceId();
  expect(id).toMatch(/^[\w-]{21}$/);
  expect(plain.get(LEGACY_KEY)).toBe(id);
});

test('a key store that hangs counts as a failed read after eight seconds', async () => {
  jest.useFakeTimers();
  mockSecure.get.mockReturnValueOnce(new Promise(() => {}));
  const id = ids.getOrCreateDeviceId();
  await jest.advanceTimersByTimeAsync(8000);
  expect(await id).toMatch(/^tmp-/);
  expect(secure.size).toBe(0);
  jest.useRealTimers();
});
