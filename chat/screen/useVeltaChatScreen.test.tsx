import { act, renderHook } from '@testing-library/react-native';
import { impactAsync } from 'expo-haptics';
import { AppState } from 'react-native';

import type { BotMessageBlock } from '@/chat/engine/blocks';
import { useChatInputStore, useChatMsgStore } from '@/chat/engine/chatStores';
import { chatSessionRegistry } from '@/chat/engine/sessionRegistry';
import { TestRequest } from '@/chat/engine/stream/testRequest';
import { beginTransition } from '@/platform/interactions';
import { useQuintaraBindStore } from '@/quintara-link/bindStore';
import { playService } from '@/service/testService';
import { useAuthStore } from '@/session/authStore';
import { usePrivacyPolicyConsentStore } from '@/shell/consent/consentStore';
import { OnPhone } from '@/shell/testPhone';

import { useVeltaChatScreen } from './useVeltaChatScreen';

jest.mock('expo-haptics', () => ({ ...jest.requireActual('expo-haptics'), impactAsync: jest.fn(async () => {}) }));

const drawer = {
  prependNewChat: () => {},
  updateNewChatPlaceholder: () => {},
  reconcileNewChatPlaceholder: () => {},
  focusComposer: () => {},
};
const CHAT: BotMessageBlock[] = [
  { blockId: 'q1', role: 'user', message: 'A question', createTime: 1 },
  { blockId: 'a1', role: 'assistant', message: 'An answer', status: 'final', createTime: 2 },
];

const pass = (ms = 0) => act(() => jest.advanceTimersByTimeAsync(ms));

let chatNumber = 0;
/** Opens a chat that is in memory. */
async function open(pendingBlockId?: string) {
  const chatId = `screen-${++chatNumber}`;
  const session = chatSessionRegistry.getOrCreate(chatId);
  await act(() => session.ready());
  session.setMessages(CHAT);
  if (pendingBlockId) useChatMsgStore.getState().setPendingScrollTarget({ chatId, blockId: pendingBlockId });
  const scrollToBottomImpl = jest.fn(() => true);
  const hook = renderHook((routeChatId: string) => useVeltaChatScreen(routeChatId, drawer, { scrollToBottomImpl }), {
    initialProps: chatId,
    wrapper: OnPhone,
  });
  await act(async () => {});
  return { ...hook, scrollToBottomImpl, session };
}

beforeEach(() => {
  jest.useFakeTimers();
  playService(() => ({ code: 200 }));
  TestRequest.install();
  AppState.currentState = 'active';
});
afterEach(() => jest.useRealTimers());

test('a chat stays covered until the screen has arrived and the list stands at its end', async () => {
  const arrive = beginTransition();
  const { result, scrollToBottomImpl } = await open();
  await pass(600);
  expect([result.current.isViewSettling, scrollToBottomImpl.mock.calls]).toEqual([true, []]);
  arrive();
  await pass(50);
  expect([result.current.isViewSettling, scrollToBottomImpl.mock.calls]).toEqual([false, [[false, undefined]]]);
});

test('a message that comes while the screen arrives does not keep the list from its end', async () => {
  const arrive = beginTransition();
  const { result, scrollToBottomImpl, session } = await open();
  act(() => session.setMessages([...CHAT, { blockId: 'q2', role: 'user', message: 'Asked elsewhere' }]));
  await pass(50);
  expect([result.current.isViewSettling, scrollToBottomImpl.mock.calls]).toEqual([false, [[false, undefined]]]);
  arrive();
});

test('a chat is uncovered after a while, whatever still moves', async () => {
  const arrive = beginTransition();
  const { result } = await open();
  await pass(700);
  expect(result.current.isViewSettling).toBe(false);
  arrive();
});

test('a chat that opens at a message is covered until the jump, and stays there', async () => {
  const { result, scrollToBottomImpl } = await open('q1');
  await pass(1000);
  expect(result.current).toMatchObject({ isViewSettling: true, pendingScrollBlockId: 'q1' });
  act(() => {
    result.current.clearPendingScrollTarget();
    result.current.setIsViewSettling(false);
  });
  await pass(1000);
  expect([result.current.isViewSettling, scrollToBottomImpl.mock.calls]).toEqual([false, []]);
});

test('a question that opened the chat and was held back waits in the composer', async () => {
  playService(({ path }) => ({ code: path.includes('velta-auth') ? 500 : 200 }));
  useAuthStore.setState({ userId: '42', token: 't' });
  usePrivacyPolicyConsentStore.setState({ userId: '42', status: 'agreed' });
  useQuintaraBindStore.setState({ inDoubt: true });
  const chatId = `screen-${chatNumber + 1}`;
  const { setPendingDraftLaunch, setActiveRouteChatId } = useChatMsgStore.getState();
  setPendingDraftLaunch({ draftId: chatId, message: 'Analyze my holdings', launchId: 1 });
  setActiveRouteChatId(chatId);
  await open();
  await pass(5000);
  expect([TestRequest.sent, useChatInputStore.getState().inputValue]).toEqual([[], 'Analyze my holdings']);
});

test('the end of an answer is felt, unless the person is elsewhere', async () => {
  const { result, rerender, session } = await open();
  await pass(50);
  const answer = async () => {
    await act(async () => void (await session.send('And now?')));
    expect(result.current.isConnecting).toBe(true);
    act(() => {
      TestRequest.newest.receiveEvents({ blockId: 'a2', status: 'running' }, { deltaMessage: 'Up.', status: 'final' });
      TestRequest.newest.finish();
    });
    await pass(2000);
  };
  await answer();
  expect(impactAsync).toHaveBeenCalledTimes(2);
  AppState.currentState = 'background';
  await answer();
  AppState.currentState = 'active';
  await act(async () => void (await session.send('And then?')));
  rerender('draft-elsewhere');
  await pass(500);
  expect(impactAsync).toHaveBeenCalledTimes(2);
});
