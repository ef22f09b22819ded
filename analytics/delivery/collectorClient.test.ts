import { createCollectorClient } from './collectorClient';

interface SentEvent {
  type: string;
  event?: string;
  distinct_id: string;
  properties: Record<string, unknown>;
}

let collectorAnswers: (() => Promise<{ ok: boolean; status: number }>) | undefined;
const batches: SentEvent[][] = [];
const delivered = () => batches.flat().map(({ event, type }) => event ?? type);

beforeEach(() => {
  jest.useFakeTimers();
  jest.spyOn(console, 'warn').mockImplementation(() => {});
  collectorAnswers = undefined;
  batches.length = 0;
  globalThis.fetch = (async (_url: string, { body }: { body: string }) => {
    const reply = await (collectorAnswers?.() ?? Promise.resolve({ ok: true, status: 200 }));
    if (reply.ok) batches.push((JSON.parse(body) as { events: SentEvent[] }).events);
    return reply;
  }) as unknown as typeof fetch;
});
afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

function startedClient() {
  const client = createCollectorClient();
  client.start({
    serverUrl: 'http://collector/sa',
    flushIntervalMs: 10_000,
    flushBatchSize: 50,
    getAnonymousId: async () => 'device-1',
  });
  return client;
}
const numbers = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, index) => `e${from + index}`);

test('a hundred events in a row leave in two requests, a few after ten seconds', async () => {
  const client = startedClient();
  numbers(1, 100).forEach((name) => client.track(name, {}));
  await jest.advanceTimersByTimeAsync(0);
  expect(batches.map((batch) => batch.length)).toEqual([50, 50]);

  client.track('late', {});
  await jest.advanceTimersByTimeAsync(9_999);
  expect(batches).toHaveLength(2);
  await jest.advanceTimersByTimeAsync(1);
  expect(delivered()).toEqual([...numbers(1, 100), 'late']);
});

test('events that the collector refuses arrive later, each once and in order', async () => {
  const client = startedClient();
  collectorAnswers = async () => ({ ok: false, status: 503 });
  numbers(1, 60).forEach((name) => client.track(name, {}));
  await jest.advanceTimersByTimeAsync(10_000);
  collectorAnswers = () => Promise.reject(new TypeError('Network request failed'));
  client.track('e61', {});
  await expect(client.flush()).rejects.toThrow('Network request failed');
  expect(delivered()).toEqual([]);

  collectorAnswers = undefined;
  await jest.advanceTimersByTimeAsync(10_000);
  expect(delivered()).toEqual(numbers(1, 61));
});

test('an event that comes while a batch is on its way is neither lost nor sent with it', async () => {
  const client = startedClient();
  let answer = () => {};
  collectorAnswers = () => new Promise((resolve) => (answer = () => resolve({ ok: true, status: 200 })));
  client.track('first', {});
  void client.flush();
  await jest.advanceTimersByTimeAsync(0);
  client.track('second', {});
  const flushed = client.flush();
  answer();
  collectorAnswers = undefined;
  await flushed;
  expect(batches.map((batch) => batch.map(({ event }) => event))).toEqual([['first'], ['second']]);
});

test('events from before the start wait, a thousand at most', async () => {
  const client = createCollectorClient();
  numbers(1, 1002).forEach((name) => client.track(name, {}));
  await client.flush();
  await jest.advanceTimersByTimeAsync(20_000);
  expect(batches).toEqual([]);
  client.start({
    serverUrl: 'http://collector/sa',
    flushIntervalMs: 10_000,
    flushBatchSize: 50,
    getAnonymousId: async () => 'device-1',
  });
  await jest.advanceTimersByTimeAsync(10_000);
  expect(delivered()).toEqual(numbers(3, 1002));
});

test('events belong to whoever is signed in, and win over the registered properties', async () => {
  const client = startedClient();
  client.registerSuperProperties({ platform: 'android', store: 'a' });
  client.track('guest', { platform: 'web' });
  client.login('42');
  client.registerSuperProperties({ store: 'b' });
  client.track('signed_in', {});
  client.setProfile({ name: 'n' });
  client.setProfileOnce?.({ code: 'c' });
  client.logout();
  client.track('guest_again', {});
  await client.flush();
  expect(batches.flat().map(({ type, distinct_id, properties }) => [type, distinct_id, properties])).toEqual([
    ['track', 'device-1', { platform: 'web', store: 'a' }],
    ['login', '42', { platform: 'android', store: 'a' }],
    ['track', '42', { platform: 'android', store: 'b' }],
    ['profile_set', '42', { name: 'n' }],
    ['profile_set_once', '42', { code: 'c' }],
    ['track', 'device-1', { platform: 'android', store: 'b' }],
  ]);
});
