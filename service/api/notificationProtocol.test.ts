import {
  buildNotificationEventsWsUrl,
  normalizeNotificationEvent,
  normalizeNotificationEventsListData,
  parseNotificationServerMessage,
  synthesizeNotificationCursor,
} from './notificationProtocol';

const event = { eventId: 'e1', conversationId: 'c1', blockId: 'b1' };

test('the address of the socket carries ticket and cursor form-encoded', () => {
  const address = { env: 'production', httpBaseUrl: 'https://a.test/', ticket: 'a b', cursor: 'x+/=' } as const;
  expect(buildNotificationEventsWsUrl(address)).toBe(
    'wss://a.test/bot/api/chats/notification-events/ws?ticket=a+b&cursor=x%2B%2F%3D',
  );
});

test.each([
  [{ data: { event_id: ' e1 ', chat_id: 'c1', block_id: 'b1', created_at: 5 } }, { ...event, createdAt: 5 }],
  [{ ...event, createdAt: {} }, event],
  [{ eventId: 'e1', data: event }, null],
  [{ ...event, blockId: 7 }, null],
  ['text', null],
])('the event %j is read as %j', (raw, expected) => {
  expect(normalizeNotificationEvent(raw)).toEqual(expected);
});

test.each(['[]', '{}', 'no JSON'])('the frame %s is ignored', (frame) => {
  expect(parseNotificationServerMessage(frame)).toBeNull();
});

test.each([
  [{ eventId: '65f0c1a2b3c4d5e6f7a8b9e1' }, 0x65f0c1a2 * 1000],
  [{ eventId: '事件', createdAt: '2026-01-01T00:00:00.000Z' }, 1_767_225_600_000],
])('a cursor is made from %j', (fields, ts) => {
  expect(JSON.parse(atob(synthesizeNotificationCursor({ ...event, ...fields })))).toEqual({ ts, id: fields.eventId });
});

test.each([
  [
    { list: [1], next_cursor: ' c ', has_more: 1 },
    { events: [1], cursor: 'c', hasMore: true },
  ],
  [
    { cursor: '', nextCursor: 'c' },
    { events: [], cursor: null, hasMore: false },
  ],
  [[1], { events: [1], cursor: null, hasMore: false }],
])('the page %j is read as %j', (raw, expected) => {
  expect(normalizeNotificationEventsListData(raw)).toEqual(expected);
});
