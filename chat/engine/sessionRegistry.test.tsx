import './chatReset';

import AsyncStorage from '@react-native-async-storage/async-storage';
import { act, renderHook } from '@testing-library/react-native';

import { useChatProSettingsStore } from '@/service/proSettings';
import { playService, type ReceivedCall } from '@/service/testService';
import { useToastStore } from '@/service/toast/globalToast';
import { useAuthStore } from '@/session/authStore';
import { setAuthCredentials } from '@/session/credentials';
import { resetSessionOnLogout } from '@/session/logoutSteps';

import { createDraftChatId } from './chatIds';
import { getChatHistoryMessage } from './chatService';
import { composerText, HOME_COMPOSER, useChatInputStore, useChatMsgStore } from './chatStores';
import { chatSessionRegistry, forgetChat, useChatSessionMessages, useChatSessionUi } from './sessionRegistry';
import { leaveActiveChatSession, startDraftChatSession, switchToChatSession } from './sessionSwitch';
import { normalizeChatSsePayload } from './stream/ssePayload';
import { TestRequest } from './stream/testRequest';

const names = { chatId: 'c1', blockId: 'b1' };

/** What the service has stored of the chat; nothing while it does not know the chat. */
let storedBlocks: unknown[] = [];
let isOffline = false;
const calls: string[] = [];

function service({ method, path }: ReceivedCall) {
  calls.push(`${method} ${path}`);
  if (isOffline) throw new TypeError('Network request failed');
  return { code: 200, data: path === '/bot/api/chats/c1' ? { chatId: 'c1', blocks: storedBlocks } : null };
}

const passTime = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
const texts = (chatId: string) =>
  chatSessionRegistry
    .get(chatId)!
    .getSnapshot()
    .messages.map(({ message }) => message);
const storedKeys = async () => (await AsyncStorage.getAllKeys()).filter((key) => key.startsWith('chat-msg-cache'));

/** Asks the first question of a new chat as its screen does. */
async function askInNewChat(question: string) {
  const draftId = createDraftChatId();
  startDraftChatSession(draftId);
  const rows: { chatId: string; title: string }[] = [];
  await chatSessionRegistry.getOrCreate(draftId).send(question, {
    prependNewChat: ({ chatId, title }) => rows.push({ chatId, title }),
    onChatIdResolved: (chatId) => chatSessionRegistry.rename(draftId, chatId),
  });
  return { draftId, rows };
}

beforeAll(() => {
  jest.useFakeTimers();
  jest.spyOn(console, 'error').mockImplementation();
  playService(service);
});
afterAll(() => jest.useRealTimers());

beforeEach(async () => {
  resetSessionOnLogout('42');
  await passTime(1000);
  TestRequest.install();
  storedBlocks = [];
  isOffline = false;
  calls.length = 0;
  setAuthCredentials({ token: 'token-42', userId: '42' });
  useAuthStore.setState({ userId: '42', token: 'token-42' });
  useToastStore.setState({ toast: null });
});

test('the first question names its chat, and the next start of the app finds both messages', async () => {
  const { draftId, rows } = await askInNewChat('hello');
  expect(rows).toEqual([{ chatId: draftId, title: 'New Chat' }]);
  expect(texts(draftId)).toEqual(['hello', '']);
  TestRequest.newest.receiveEvents({ ...names, status: 'running' });
  expect(chatSessionRegistry.resolve(draftId)).toBe('c1');
  TestRequest.newest.receiveEvents(
    { blockId: 'b1', deltaMessage: 'Gold rose ' },
    { blockId: 'b1', deltaMessage: 'today.' },
  );
  await passTime(200);
  expect(texts('c1')[1]).toMatch(/^Gold/);
  TestRequest.newest.receive('data: [DONE]\n\n');
  await passTime(0);
  expect(await storedChat()).toMatchObject([{}, { status: 'final', message: 'Gold rose today.' }]);
  await passTime(3000);
  expect(texts('c1')).toEqual(['hello', 'Gold rose today.']);

  chatSessionRegistry.disposeAll();
  await chatSessionRegistry.getOrCreate('c1').ready();
  expect(texts('c1')).toEqual(['hello', 'Gold rose today.']);
  expect(await storedKeys()).toEqual(expect.arrayContaining(['chat-msg-cache:s1:42:c1']));
  expect(await storedKeys()).toHaveLength(2);
});

test('an answer stopped half way stays as it was seen, and the next one replaces it', async () => {
  await askInNewChat('slow');
  TestRequest.newest.receiveEvents({ ...names, deltaMessage: 'Gold rose today, and silver followed it.' });
  await passTime(400);
  const seen = texts('c1');
  const session = chatSessionRegistry.get('c1')!;
  session.cancel();
  await passTime(1000);
  expect(texts('c1')).toEqual(seen);
  expect(calls).toContain('POST /bot/api/chats/c1/blocks/b1/abort');
  await session.retry();
  expect(TestRequest.newest.url).toMatch(/\/bot\/api\/chats\/c1\/blocks$/);
  expect(TestRequest.newest.body).toMatchObject({ message: 'slow', replaceBlockId: 'b1' });
});

test('an answer whose connection is cut is read from the chat', async () => {
  await askInNewChat('drop');
  TestRequest.newest.receiveEvents({ ...names, deltaMessage: 'Gold ' });
  storedBlocks = [{ role: 'assistant', ...names, status: 'final', message: 'Gold rose.', updateTime: Date.now() }];
  TestRequest.newest.fail();
  await passTime(3000);
  expect(texts('c1')).toEqual(['drop', 'Gold rose.']);
  expect(chatSessionRegistry.get('c1')!.getUiSnapshot().sendUi).toMatchObject({ isStreaming: false });
  expect(TestRequest.sent).toHaveLength(1);
});

test('an answer that goes on without its connection is completed, with no text twice', async () => {
  await askInNewChat('drop');
  TestRequest.newest.receiveEvents({ ...names, status: 'running', deltaMessage: 'Gold ' });
  storedBlocks = [{ role: 'assistant', ...names, status: 'running', message: 'Gold ', updateTime: Date.now() + 4000 }];
  TestRequest.newest.fail();
  await passTime(5600);
  expect(calls.filter((call) => call === 'GET /bot/api/chats/c1')).toHaveLength(3);
  expect(TestRequest.newest.url).toMatch(/\/chats\/c1\/blocks\/b1\/stream$/);
  TestRequest.newest.receiveEvents({ blockId: 'b1', message: 'Gold rose' }, { blockId: 'b1', deltaMessage: ' today.' });
  TestRequest.newest.receive('data: [DONE]\n\n');
  await passTime(3000);
  expect(texts('c1')).toEqual(['drop', 'Gold rose today.']);
});

const whole = { role: 'assistant', ...names, status: 'final', message: 'Gold rose.' };
const storedChat = async () => JSON.parse((await AsyncStorage.getItem('chat-msg-cache:s1:42:c1'))!).messages;

describe('an answer that the line fails in', () => {
  async function interrupt() {
    await askInNewChat('hello');
    TestRequest.newest.receiveEvents({ ...names, deltaMessage: 'Gold ' });
    isOffline = true;
    TestRequest.newest.fail();
    await passTime(10_000);
    isOffline = false;
    return chatSessionRegistry.get('c1')!;
  }

  test.each([
    ['takes it from the service', [whole], 'Gold rose.', ['POST']],
    ['reads on in it', [{ ...whole, status: 'running' }], 'Gold rose.', ['POST', 'GET']],
    ['asks again if the service has none', [], '', ['POST', 'POST']],
  ])('keeps its text, and "Regenerate" %s', async (_case, blocks, text, requests) => {
    const session = await interrupt();
    expect(await storedChat()).toMatchObject([{}, { status: 'running', message: 'Gold ' }]);
    expect(useToastStore.getState().toast).toBeNull();
    isOffline = true;
    await session.retry();
    expect([texts('c1'), session.getSnapshot().sendUi.lastError]).toEqual([['hello', 'Gold '], expect.any(String)]);

    [isOffline, storedBlocks] = [false, blocks];
    await session.retry();
    expect([texts('c1'), session.getSnapshot().sendUi.lastError]).toEqual([['hello', text], undefined]);
    expect(TestRequest.sent.map(({ method }) => method)).toEqual(requests);
  });

  test.each([
    [200, 'Next.'],
    [500, '[Send failed]'],
  ])('keeps its text when the conversation goes on, and comes whole after the next one (%i)', async (status, next) => {
    await (await interrupt()).send('next');
    expect(texts('c1')).toEqual(['hello', 'Gold ', 'next', '']);
    storedBlocks = [{ ...whole, blockId: 'q1', role: 'user', message: 'hello' }, whole];
    if (status === 200) TestRequest.newest.receiveEvents({ ...names, blockId: 'b2', status: 'final', message: next });
    TestRequest.newest.finish(status);
    await passTime(2000);
    expect(texts('c1')).toEqual(['hello', 'Gold rose.', 'next', next]);
  });
});

test('a confirmation does not go out again when the reply about its chat lacks the blocks', async () => {
  const session = chatSessionRegistry.getOrCreate('c1');
  const order = { blockId: 'a0', role: 'assistant', status: 'final', message: '$card$placeOrder[[]]$/card$' } as const;
  session.setMessages([{ blockId: 'q0', role: 'user', message: 'Buy' }, order]);
  playService(() => ({ code: 200, data: { chatId: 'c1' } }));
  await session.send('Confirm order');
  const { length } = TestRequest.sent;
  TestRequest.newest.finish(502);
  await passTime(60_000);
  void session.retry();
  await passTime(60_000);
  expect(TestRequest.sent).toHaveLength(length);
  playService(service);
});

test('a question lost on its way does not take the answer before for its own', async () => {
  const session = chatSessionRegistry.getOrCreate('c1');
  storedBlocks = [{ ...whole, updateTime: Date.now() }];
  session.setMessages([{ role: 'assistant', ...names, status: 'final' }]);
  await session.send('next');
  TestRequest.newest.fail();
  await passTime(1500);
  expect(TestRequest.sent.map(({ body }) => body?.message)).toEqual(['next', 'next']);
});

test('fields of the wrong type get in by no road', async () => {
  const spoiled = { ...whole, thinkMs: 'x', parts: [null, { type: 'thinking', text: 7 }, { type: 'new', size: 1 }] };
  const mended = { parts: [{ type: 'thinking' }, { type: 'new', size: 1 }] };
  const record = { chatId: 'c1', userId: '42', dataVersion: 1, messages: [spoiled] };
  await AsyncStorage.setItem('chat-msg-cache:s1:42:c1', JSON.stringify(record));
  await chatSessionRegistry.getOrCreate('c1').ready();
  expect(chatSessionRegistry.get('c1')!.getCachedMessages()).toEqual([{ ...whole, ...mended }]);
  storedBlocks = [null, spoiled];
  expect((await getChatHistoryMessage('c1'))?.blocks).toEqual([{ ...whole, ...mended }]);
  expect(normalizeChatSsePayload(spoiled)).toEqual({ ...whole, ...mended });
});

test('a request carries the modes of its moment', async () => {
  useChatProSettingsStore.setState({ isProVisible: true, isProEnabled: true });
  useChatInputStore.getState().setReasoningMode(false);
  await askInNewChat('hello');
  await chatSessionRegistry.getOrCreate('c2').send('hello');
  useChatProSettingsStore.setState({ isProEnabled: false });
  const modes = { body: { veltaMode: 'pro', reasoningMode: false } };
  expect(TestRequest.sent).toMatchObject([modes, modes]);
});

test('a deleted chat leaves the device', async () => {
  const { draftId } = await askInNewChat('hello');
  TestRequest.newest.receiveEvents({ ...names, deltaMessage: 'Gold ' });
  await passTime(100);
  forgetChat(draftId);
  await passTime(1000);
  expect([chatSessionRegistry.get('c1'), await storedKeys()]).toEqual([undefined, ['chat-msg-cache-index:s1:42']]);
});

test('a refused question says so in its place', async () => {
  const { draftId } = await askInNewChat('500');
  TestRequest.newest.finish(500);
  expect(texts(draftId)).toEqual(['500', '[Send failed]']);
  expect(chatSessionRegistry.get(draftId)!.getUiSnapshot().sendUi.lastError).toBe('HTTP error! status: 500');
});

test('a question asked too early disappears', async () => {
  const { draftId } = await askInNewChat('busy');
  TestRequest.newest.receiveEvents({ errorCode: 'PRO_BUSY' });
  expect(texts(draftId)).toEqual([]);
  expect(useToastStore.getState().toast?.message).toBe('上一条回复还在生成中，请稍后再试');
});

test('a very long reply goes on at the resume address', async () => {
  await askInNewChat('long');
  TestRequest.newest.receiveEvents({ ...names, deltaMessage: 'Gold rose' });
  TestRequest.newest.receive(`:${'-'.repeat(100)}\n\n`.repeat(21_000));
  await passTime(1);
  TestRequest.newest.receiveEvents({ blockId: 'b1', message: 'Gold rose' }, { blockId: 'b1', deltaMessage: ' today.' });
  TestRequest.newest.receive('data: [DONE]\n\n');
  await passTime(3000);
  expect(TestRequest.sent.map(({ method }) => method)).toEqual(['POST', 'GET']);
  expect(texts('c1')).toEqual(['long', 'Gold rose today.']);
});

test('a sign-out in mid-answer leaves no chat behind', async () => {
  await askInNewChat('slow');
  TestRequest.newest.receiveEvents({ ...names, deltaMessage: 'Gold ' });
  await passTime(600);
  expect(await storedKeys()).not.toEqual([]);
  TestRequest.newest.receiveEvents({ blockId: 'b1', deltaMessage: 'rose' });
  await passTime(100);
  const session = chatSessionRegistry.get('c1')!;
  const idle = chatSessionRegistry.getOrCreate('c2');
  useChatInputStore.setState({ inputValue: 'half a question' });
  useAuthStore.setState({ userId: null });
  resetSessionOnLogout('42');
  expect([chatSessionRegistry.get('c1'), TestRequest.newest.isAborted]).toEqual([undefined, true]);
  useAuthStore.setState({ userId: '43' });
  session.cancel();
  idle.setMessages(session.getCachedMessages());
  expect([await idle.send('late'), TestRequest.sent.length]).toEqual([false, 1]);
  await passTime(2000);
  expect(await storedKeys()).toEqual([]);
  expect(useChatInputStore.getState().inputValue).toBe('');
});

describe('renaming', () => {
  const withMessages = (chatId: string, count: number) => {
    const session = chatSessionRegistry.getOrCreate(chatId);
    session.setMessages(Array.from({ length: count }, (_, index) => ({ role: 'user', blockId: `${index}`, chatId })));
    return session;
  };

  test.each([
    ['the one that knows more', 1, 2, false],
    ['the older one when both know as much', 1, 1, true],
  ])('of two sessions keeps %s', (_case, oldCount, newCount, keepsOld) => {
    const old = withMessages('draft-1', oldCount);
    const other = withMessages('c1', newCount);
    chatSessionRegistry.rename('draft-1', 'c1');
    expect(chatSessionRegistry.get('draft-1')).toBe(keepsOld ? old : other);
  });

  test('keeps the session that is answering', async () => {
    const draft = chatSessionRegistry.getOrCreate('draft-1');
    await draft.send('hello');
    withMessages('c1', 5);
    chatSessionRegistry.rename('draft-1', 'c1');
    expect(chatSessionRegistry.get('c1')).toBe(draft);
    expect([draft.getId(), TestRequest.newest.isAborted]).toEqual(['c1', false]);
  });

  test('without a session only leads on, and never in circles', () => {
    chatSessionRegistry.rename('a', 'b');
    chatSessionRegistry.rename('b', 'a');
    expect(['a', 'b'].map(chatSessionRegistry.resolve)).toEqual(['a', 'b']);
  });
});

test('a bound screen follows its chat and is not drawn again for text', async () => {
  const { draftId } = await askInNewChat('hello');
  let draws = 0;
  const ui = renderHook(() => {
    draws += 1;
    return useChatSessionUi(draftId);
  });
  const messages = renderHook(() => useChatSessionMessages(draftId));
  act(() => TestRequest.newest.receiveEvents({ ...names, deltaMessage: 'Gold rose today. '.repeat(20) }));
  await passTime(100);
  const drawsSoFar = draws;
  await passTime(300);
  expect(draws).toBe(drawsSoFar);
  expect(ui.result.current).toMatchObject({ isRevealing: true, messageCount: 2, sendUi: { isStreaming: true } });
  expect(messages.result.current[1]!.message).toMatch(/^Gold/);

  const empty = renderHook(() => [useChatSessionUi(' '), useChatSessionMessages()] as const);
  expect(empty.result.current).toMatchObject([{ session: undefined, messageCount: 0 }, []]);
});

test('switching tells what is left and whether the history is missing', () => {
  chatSessionRegistry.getOrCreate('draft-1').setMessages([
    { role: 'user', chatId: '' },
    { role: 'assistant', chatId: 'c1' },
  ]);
  useChatInputStore.getState().startEditUserMessage('q1', 'See [gold](https://gold.test)');
  expect(useChatInputStore.getState().inputValue).toBe('See gold');
  expect(switchToChatSession(' c2 ', 'draft-1')).toEqual({
    leavingDraftId: 'draft-1',
    leavingRealChatId: 'c1',
    needsHistoryLoad: true,
  });
  expect(useChatInputStore.getState()).toMatchObject({ inputValue: '', editingUserBlockId: undefined });
  expect(switchToChatSession('c2', 'c2').needsHistoryLoad).toBe(true);
  expect(switchToChatSession('draft-1').needsHistoryLoad).toBe(false);
  expect(switchToChatSession(' ')).toEqual({ leavingDraftId: null, leavingRealChatId: '', needsHistoryLoad: false });
  expect(leaveActiveChatSession('unknown')).toEqual({ leavingDraftId: null, leavingRealChatId: '' });
});

test('every switch begins with an empty composer; home keeps its text, and a chat until it is shown again', () => {
  const { setInputValue, showComposer, writeInComposer } = useChatInputStore.getState();
  writeInComposer(HOME_COMPOSER, { inputValue: 'at home' });
  const switches = [
    () => startDraftChatSession('draft-5'),
    () => switchToChatSession('c5'),
    () => leaveActiveChatSession('c5'),
    () => leaveActiveChatSession(),
  ];
  for (const change of switches) {
    setInputValue('half a question');
    change();
    expect(useChatInputStore.getState().inputValue).toBe('');
  }
  expect(composerText(useChatInputStore.getState(), HOME_COMPOSER).inputValue).toBe('at home');
  showComposer('c5');
  setInputValue('in the chat');
  switchToChatSession('c5');
  expect(useChatInputStore.getState().inputValue).toBe('');
  showComposer('c5');
  expect(useChatInputStore.getState().inputValue).toBe('in the chat');
});

test('a sign-out forgets the open chat but goes on counting history loads', () => {
  const { bumpHistoryLoad, setActiveRouteChatId, clearStore } = useChatMsgStore.getState();
  const { historyLoadNonce } = useChatMsgStore.getState();
  bumpHistoryLoad();
  setActiveRouteChatId(' c1 ');
  expect(useChatMsgStore.getState().activeRouteChatId).toBe('c1');
  clearStore();
  expect(useChatMsgStore.getState()).toMatchObject({
    activeRouteChatId: undefined,
    historyLoadNonce: historyLoadNonce + 1,
  });
});
