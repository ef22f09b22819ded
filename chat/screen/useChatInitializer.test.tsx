import AsyncStorage from '@react-native-async-storage/async-storage';
import { act, renderHook } from '@testing-library/react-native';

import { veltaSensorsContext } from '@/analytics/funnelContext';
import type { BotMessageBlock } from '@/chat/engine/blocks';
import { useChatMsgStore } from '@/chat/engine/chatStores';
import { chatSessionRegistry } from '@/chat/engine/sessionRegistry';
import { playService, type ReceivedCall } from '@/service/testService';
import { useAuthStore } from '@/session/authStore';

import { normalizeHistoryBlocks, useChatInitializer } from './useChatInitializer';

const question = (blockId: string): BotMessageBlock => ({ blockId, role: 'user', message: blockId, createTime: 1 });
const answer = (blockId: string, status?: BotMessageBlock['status']): BotMessageBlock => ({
  ...question(blockId),
  role: 'assistant',
  status,
});

const CHAT = [question('q1'), answer('a1', 'final')];
const LONGER_CHAT = [...CHAT, question('q2'), answer('a2', 'final')];

/** What the service answers for the chat; nothing when it fails. */
let stored: BotMessageBlock[] | undefined;
let reads = 0;

function service({ path }: ReceivedCall) {
  const isChat = /\/bot\/api\/chats\/[^/]+$/.test(path);
  if (isChat) reads += 1;
  return { code: isChat && !stored ? 500 : 200, data: { chatId: 'c', blocks: stored } };
}

const settle = () => act(() => jest.advanceTimersByTimeAsync(50));
const shownIds = (chatId: string) =>
  chatSessionRegistry
    .get(chatId)!
    .getSnapshot()
    .messages.map(({ blockId }) => blockId);

let chatNumber = 0;
/** Opens a chat that is already in memory with these messages. */
async function open(local: BotMessageBlock[] = []) {
  const chatId = `c${++chatNumber}`;
  const session = chatSessionRegistry.getOrCreate(chatId);
  await settle();
  if (local.length > 0) session.setMessages(local);
  const hook = renderHook(() => useChatInitializer({ routeChatId: chatId }));
  const entered = hook.result.current.isHistoryLoading;
  await settle();
  return { chatId, entered, ...hook };
}

beforeEach(async () => {
  jest.useFakeTimers();
  jest.spyOn(console, 'error').mockImplementation();
  await AsyncStorage.clear();
  useAuthStore.setState({ userId: '42', token: 't' });
  playService(service);
  stored = LONGER_CHAT;
  reads = 0;
  veltaSensorsContext.setChatEntrySource('home_input');
});
afterEach(() => jest.useRealTimers());

test.each([
  ['a chat that is not here yet', [], true, 1, LONGER_CHAT],
  ['a complete chat', CHAT, false, 0, CHAT],
  ['an answer that was still being written', [...LONGER_CHAT, question('q3'), answer('a3')], true, 1, LONGER_CHAT],
  ['a question whose answer was not kept', [question('q1')], false, 1, LONGER_CHAT],
])('%s', async (_name, local, isMasked, expectedReads, shown) => {
  const { chatId, entered, result } = await open(local);
  expect([entered, reads]).toEqual([isMasked, expectedReads]);
  expect(result.current).toEqual({ isHistoryLoading: false, initError: undefined });
  expect(shownIds(chatId)).toEqual(shown.map(({ blockId }) => blockId));
  expect(veltaSensorsContext.getChatEntrySource()).toBe(expectedReads ? 'history_followup' : 'home_input');
});

test('a failure is told, and the chat is loaded again on demand, even over a complete one', async () => {
  stored = undefined;
  const { chatId, result } = await open();
  expect(result.current.initError?.message).toBe('Unable to load this chat. Please try again.');
  stored = CHAT;
  act(() => useChatMsgStore.getState().bumpHistoryLoad());
  expect(result.current.isHistoryLoading).toBe(true);
  await settle();
  expect(result.current).toEqual({ isHistoryLoading: false, initError: undefined });
  stored = LONGER_CHAT;
  act(() => useChatMsgStore.getState().bumpHistoryLoad());
  await settle();
  expect(shownIds(chatId)).toHaveLength(4);
});

test('an answer for a chat that has been left changes nothing', async () => {
  const first = `c${++chatNumber}`;
  const { result, rerender } = renderHook(useChatInitializer, { initialProps: { routeChatId: first } });
  rerender({ routeChatId: 'draft-1' });
  expect(result.current.isHistoryLoading).toBe(false);
  await settle();
  expect(shownIds(first)).toEqual([]);
});

test('a block that the service repeats counts once', () => {
  const blocks = [question('q1'), { ...question('q1'), message: 'again' }, { ...question(''), message: 'nameless' }];
  expect(normalizeHistoryBlocks(blocks)).toEqual([question('q1')]);
});
