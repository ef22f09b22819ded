/*
 * Tests the chat cache against an in-memory IndexedDB, with fake timers for the delayed writes.
 * Each test gets databases of its own through a counted name prefix, while several adapters opened
 * within one test share theirs. The signed-in user is a variable that the tests change midway to
 * play a sign-out or a change of user.
 */
import 'fake-indexeddb/auto';

import type { ChatPersistSnapshot } from '@/chat/engine/messageCache';

import { createIndexedDbPersistAdapter } from './indexedDbCache';

let userId: string | null;
let databaseCount = 0;

const chat = (message: string): ChatPersistSnapshot => ({
  messages: [{ blockId: 'b1', role: 'user', message }],
  contextBlockIds: [],
});
const open = (dataVersion = 1) =>
  createIndexedDbPersistAdapter({
    getUserId: () => userId,
    dbNamePrefix: `chats${databaseCount}`,
    schemaVersion: 1,
    dataVersion,
  });

beforeAll(() => {
  // The adapter treats a missing `window` as having no database, and would then store nothing.
  Object.assign(globalThis, { window: globalThis });
  // The in-memory database moves on by `setImmediate`; if that were faked, awaited reads would
  // hang.
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'nextTick'] });
});
beforeEach(() => {
  userId = 'ann.1';
  databaseCount += 1;
});

test('the last of several delayed writes is stored', async () => {
  const cache = open();
  cache.scheduleWrite('c1', chat('first'));
  jest.advanceTimersByTime(100);
  // Ids are trimmed, so this replaces the first write and starts the default delay of 450 ms
  // again. It is due at 100 + 450 = 550 ms; the read at 549 ms still finds nothing.
  cache.scheduleWrite(' c1 ', chat('second'));
  jest.advanceTimersByTime(449);
  expect(await cache.read('c1')).toBeNull();
  jest.advanceTimersByTime(1);
  expect(await cache.read('c1')).toEqual(chat('second'));
});

test('each user reads their own chats only, also after a change of user during a delayed write', async () => {
  const cache = open();
  cache.flushWrite('c1', chat('mine'));
  // Reading the chat back waits for the write before it, which `flushWrite` does not return a
  // promise for.
  await cache.read('c1');
  cache.scheduleWrite('c2', chat('mine too'));
  userId = 'bob';
  // The timer compares the user of now with the one who scheduled the write, and drops it: "c2"
  // reaches neither database.
  jest.runAllTimers();
  expect([await cache.read('c1'), await cache.read('c2')]).toEqual([null, null]);
  userId = 'ann.1';
  expect(await cache.read('c1')).toEqual(chat('mine'));
});

test('a rename moves a valid record, and always deletes the old one', async () => {
  const cache = open();
  cache.flushWrite('draft', chat('hello'));
  await cache.rename('draft', 'c1');
  expect([await cache.read('draft'), await cache.read('c1')]).toEqual([null, chat('hello')]);
  // This adapter expects data version 2, so the record of version 1 is not copied, but the old id
  // is deleted all the same.
  await open(2).rename('c1', 'c2');
  expect([await cache.read('c1'), await cache.read('c2')]).toEqual([null, null]);
});

test('after a sign-out the database is deleted, and can be used again', async () => {
  const cache = open();
  cache.flushWrite('c1', chat('hello'));
  await cache.read('c1');
  cache.flushWrite('c2', chat('still under way'));
  userId = null;
  // Nobody is signed in any more, so the database to delete is known only from the binding that
  // the earlier operations left.
  await cache.clearForCurrentUser();
  userId = 'ann.1';
  expect([await cache.read('c1'), await cache.read('c2')]).toEqual([null, null]);
});

test('a write that the database refuses does not save it from being deleted at the sign-out', async () => {
  const cache = open();
  cache.flushWrite('c1', chat('hello'));
  await cache.read('c1');
  // A symbol cannot be cloned, so `put` throws inside the open transaction.
  cache.flushWrite('c2', { ...chat('cannot be cloned'), contextBlockIds: [Symbol() as never] });
  // Gives the refused write time to run before the sign-out.
  await new Promise(setImmediate);
  userId = null;
  await cache.clearForCurrentUser();
  userId = 'ann.1';
  expect(await cache.read('c1')).toBeNull();
});

test('no write is lost when another tab has deleted the database, or when the binding is dropped', async () => {
  const cache = open();
  await cache.read('c1');
  // A second adapter with the same prefix plays the other tab. Its deletion makes the first one
  // close its connection, so the next write must open the database again.
  await open().clearForCurrentUser();
  cache.flushWrite('c1', chat('hello'));
  expect(await cache.read('c1')).toEqual(chat('hello'));
  cache.flushWrite('c1', chat('again'));
  // The write is still waiting for its connection here. It goes on, because only a binding to
  // another user would stop it.
  cache.invalidateBinding();
  await new Promise(setImmediate);
  expect(await cache.read('c1')).toEqual(chat('again'));
});
