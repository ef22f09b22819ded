import {
  chatSessionHref,
  createDraftChatId,
  getActiveChatId,
  getChatRouteChatIdFromPathname,
  isChatIndexRoute,
  isDraftChatId,
} from './chatIds';

test('draft ids are random version-4 UUIDs behind their prefix', () => {
  const id = createDraftChatId();
  expect(id).toMatch(/^draft-[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/);
  expect(createDraftChatId()).not.toBe(id);
  expect([id, 'Draft-1', ' draft-1', '', undefined].map(isDraftChatId)).toEqual([true, false, false, false, false]);
});

test.each([
  ['/chat', undefined],
  ['/chat/index', undefined],
  ['/(tabs)/chat/%2065f0%20?from=home', '65f0'],
  ['/a/chat/one/chat/two', 'one'],
  ['/chat/50%', '50%'],
  ['/home', undefined],
  [undefined, undefined],
])('the path %s names the chat %s', (path, chatId) => {
  expect(getChatRouteChatIdFromPathname(path)).toBe(chatId);
});

test('the active chat is never a draft', () => {
  expect(getActiveChatId('/chat/draft-1', ['(tabs)', 'chat', '65f0'])).toBe('65f0');
  expect(getActiveChatId('/chat/draft-1', ['(tabs)', 'chat', 'draft-1'])).toBeUndefined();
  expect([['(tabs)', 'chat'], ['chat', 'index'], ['chat', '1'], ['home']].map(isChatIndexRoute)).toEqual([
    true,
    true,
    false,
    false,
  ]);
});

test('an id cannot lead to another route', () => {
  expect(['65f0', 'a/b?c#d', '..'].map(chatSessionHref)).toEqual([
    '/(tabs)/chat/65f0',
    '/(tabs)/chat/a%2Fb%3Fc%23d',
    '/(tabs)/chat',
  ]);
});
