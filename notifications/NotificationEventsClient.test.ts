import type { NotificationEventsPage } from '@/service/api/notificationProtocol';

import { NotificationEventsClient, type NotificationEventsClientDeps } from './NotificationEventsClient';
import type { NotificationSocketHandlers } from './notificationSocket';

type Refusal = Error | { code: number; message: string };

const TICKET = { ticket: 'secret', protocol: '', expiresAt: 0 };
const pass = (ms = 0) => jest.advanceTimersByTimeAsync(ms);
const event = (eventId: string, cursor?: string) => ({ eventId, conversationId: 'c1', blockId: 'b1', cursor });
const page = (events: unknown[], cursor: string | null = null, hasMore = false) => ({ events, cursor, hasMore });

async function start(deps: Partial<NotificationEventsClientDeps> = {}) {
  const stream = {
    cursor: 'c-0' as string | null,
    applied: [] as string[],
    listedFrom: [] as (string | null)[],
    pages: [] as (NotificationEventsPage | Refusal)[],
    sockets: [] as (NotificationSocketHandlers & { url: string; send: jest.Mock; close: jest.Mock })[],
  };
  const client = new NotificationEventsClient({
    userId: '42',
    getCursor: async () => stream.cursor,
    setCursor: async (_userId, cursor) => (stream.cursor = cursor),
    clearCursor: async () => (stream.cursor = null),
    createTicket: async () => TICKET,
    buildWsUrl: (ticket, cursor) => `?ticket=${ticket}&cursor=${cursor}`,
    listEvents: async (cursor) => {
      stream.listedFrom.push(cursor);
      const next = stream.pages.shift() ?? page([]);
      if (!('events' in next)) throw next;
      return next;
    },
    connectSocket: (url, handlers) => {
      stream.sockets.push({ url, ...handlers, send: jest.fn(), close: jest.fn() });
      return stream.sockets.at(-1)!;
    },
    onNotification: async ({ eventId }) => {
      stream.applied.push(eventId);
      if (eventId === 'bad') throw new Error('no block');
    },
    ...deps,
  });
  client.start();
  await pass();
  const say = (message: object) => stream.sockets.at(-1)!.onMessage(JSON.stringify(message));
  return Object.assign(stream, { client, say });
}

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('an event counts once while it is remembered, and a failed one again', async () => {
  const stream = await start({ dedupeCapacity: 2 });
  ['a', 'a', 'bad', 'bad', 'b', 'c', 'a', 'a', 'bad'].forEach((id, index) =>
    stream.say({ type: 'notification', data: event(id), cursor: ` c-${index} ` }),
  );
  await pass();
  expect(stream).toMatchObject({ applied: ['a', 'bad', 'bad', 'b', 'c', 'a', 'bad'], cursor: 'c-1' });
});

test('the cursor waits for an event that failed, but not for ever', async () => {
  let isDown = true;
  const applied: string[] = [];
  const onNotification = async ({ eventId }: { eventId: string }) => {
    if (eventId === 'gone' || (eventId === 'late' && isDown)) throw new Error('no block');
    applied.push(eventId);
  };
  const stream = await start({ onNotification });
  stream.say({ type: 'notification', data: event('late'), cursor: 'c-1' });
  stream.say({ type: 'notification', data: event('next'), cursor: 'c-2' });
  await pass();
  expect([applied, stream.cursor]).toEqual([['next'], 'c-0']);

  isDown = false;
  stream.pages = [page([event('late', 'c-1'), event('next', 'c-2')], 'c-2')];
  await pass(1000);
  expect([applied, stream.cursor]).toEqual([['next', 'late'], 'c-2']);

  stream.pages = Array.from({ length: 9 }, () => page([event('gone', 'c-3')], 'c-4'));
  stream.say({ type: 'notification', data: event('gone'), cursor: 'c-3' });
  await pass(60_000);
  expect(stream.cursor).toBe('c-2');
  await pass(300_000);
  stream.pages = [page([event('gone', 'c-3')], 'c-4')];
  stream.client.resume();
  await pass();
  expect(stream.cursor).toBe('c-4');
});

test('a heartbeat is answered while an event takes its time', async () => {
  const stream = await start({ onNotification: () => new Promise(() => {}) });
  stream.say({ type: 'notification', data: event('a') });
  await pass();
  stream.say({ type: 'heartbeat', ts: 0 });
  expect(stream.sockets[0]!.send.mock.calls).toEqual([['{"type":"heartbeat_ack","ts":0}']]);
});

test('failed connections wait longer each time, read the list, and log no ticket', async () => {
  const times: number[] = [];
  const log = jest.fn();
  const connectSocket = (url: string) => {
    times.push(Date.now());
    throw new Error(`cannot open ${url}`);
  };
  const stream = await start({ connectSocket, log });
  await pass(91_500);
  expect(times.slice(1).map((time, index) => (time - times[index]!) / 1000)).toEqual([1, 2, 4, 8, 16, 30, 30]);
  expect(stream.listedFrom).toHaveLength(8);
  expect(log.mock.calls.join()).not.toContain('secret');
});

test.each([
  [1006, 'c-0', []],
  [1008, null, []],
  [1013, 'c-0', ['c-0']],
])('after the close %i the next socket starts from %s', async (code, cursor, listedFrom) => {
  const stream = await start();
  stream.sockets[0]!.onClose({ code, reason: '' });
  await pass(1000);
  expect([stream.sockets[1]!.url, stream.listedFrom]).toEqual([`?ticket=secret&cursor=${cursor}`, listedFrom]);
});

test('of attempts that overlap the newest keeps its socket, and after a stop none', async () => {
  const delays = [500, 100, 100];
  const createTicket = () => new Promise<typeof TICKET>((resolve) => setTimeout(resolve, delays.shift(), TICKET));
  const { client, sockets } = await start({ createTicket });
  const closed = () => sockets.map(({ close }) => close.mock.calls.length);
  client.resume();
  await pass(500);
  expect(closed()).toEqual([0, 1]);
  client.stop();
  client.start();
  client.stop();
  await pass(60_000);
  expect(closed()).toEqual([1, 1, 1]);
});

const endless = Array.from({ length: 60 }, (_, index) => page([], `p-${index + 1}`, true));

test.each<[string, (NotificationEventsPage | Refusal)[], number, unknown]>([
  ['follows the pages', [page([event('a', 'i-1')], null, true), page([event('b')], 'p-2')], 2, 'p-2'],
  ['makes a cursor at the tip', [page([event('a')])], 1, expect.stringMatching(/^eyJ0cyI6/)],
  ['does not pass a failed event', [page([event('a', 'i-1'), event('bad')], 'p-1', true)], 1, 'i-1'],
  ['does not pass a page of nonsense', [page([7], 'p-1', true)], 1, 'c-0'],
  ['ends where the cursor stands still', [page([], 'c-0', true)], 1, 'c-0'],
  ['drops a refused cursor once', [new Error('MODE_MISMATCH'), page([], 'p-1', true), new Error('400')], 3, 'p-1'],
  ['drops a cursor that the service refuses', [{ code: 400, message: 'bad' }, page([], 'p-1')], 2, 'p-1'],
  ['keeps the cursor when the line is down', [new Error('fetch failed: from port 40012')], 1, 'c-0'],
  ['reads fifty pages at most', endless, 50, 'p-50'],
])('a catch-up %s', async (_case, pages, reads, cursor) => {
  const stream = await start();
  stream.pages = [...pages];
  stream.say({ type: 'sync_required' });
  await pass();
  expect([stream.listedFrom.length, stream.cursor]).toEqual([reads, cursor]);
});

test('a client that polls needs no socket', async () => {
  const stream = await start({ transport: 'http-poll' });
  await pass(30_000);
  stream.client.stop();
  await pass(30_000);
  expect([stream.listedFrom.length, stream.sockets]).toEqual([3, []]);
});
