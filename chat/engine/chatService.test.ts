import { useChatProSettingsStore } from '@/service/proSettings';
import { muteConsole } from '@/service/testConsole';
import { playService } from '@/service/testService';
import { useAuthStore } from '@/session/authStore';

import { getRememberedChatVeltaMode } from './chatMode';
import {
  applyChatMetaToHistory,
  batchGetMessages,
  type ChatHistoryItem,
  deleteChat,
  FAILED_HISTORY_PAGE,
  getChatHistoryMessage,
  getHistory,
  getSkillCards,
  likeOrDislike,
  listNotificationEvents,
  updateChatTitle,
} from './chatService';

const calls: { method: string; address: string; body?: unknown }[] = [];
let reply: unknown;
let status = 200;

beforeEach(() => {
  calls.length = 0;
  status = 200;
  playService(
    ({ method, path, query, body }) => {
      calls.push({ method, address: query.size ? `${path}?${query}` : path, ...(body && { body }) });
      return reply;
    },
    () => status,
  );
  muteConsole({ errors: true });
  useAuthStore.setState({ userId: null });
});

describe('the history', () => {
  test('gives rows that can be shown, and the next page', async () => {
    const now = Date.now();
    reply = {
      code: 200,
      data: [{ chatId: 'c1' }, { chatId: 'c2', overview: 'Gold', updateTime: 5, isPinned: true, veltaMode: 'pro' }],
      _meta: { next_cursor: 'next' },
    };
    const { list, nextCursor } = await getHistory('here');
    expect(calls).toEqual([{ method: 'GET', address: '/bot/api/chats?cursor=here&limit=30' }]);
    expect(list[0]).toMatchObject({ title: '…', isPinned: false, pinnedAt: null });
    expect(list[0]!.time).toBeGreaterThanOrEqual(now);
    expect(list[1]).toMatchObject({ title: 'Gold', time: 5, isPinned: true, veltaMode: 'pro' });
    expect([nextCursor, getRememberedChatVeltaMode('c1'), getRememberedChatVeltaMode('c2')]).toEqual([
      'next',
      'normal',
      'pro',
    ]);
  });

  test('tells a failed read from an account without chats', async () => {
    reply = { code: 500, data: [] };
    expect(await getHistory()).toBe(FAILED_HISTORY_PAGE);
    status = 500;
    expect(await getHistory()).toBe(FAILED_HISTORY_PAGE);
    status = 200;
    reply = { code: 200, data: null };
    expect(await getHistory()).toEqual({ list: [], nextCursor: null });
    expect(await getHistory()).not.toBe(FAILED_HISTORY_PAGE);
  });

  test('asks for the chats of the mode that is switched on', async () => {
    useAuthStore.setState({ userId: '42' });
    reply = { code: 200, data: ['visible', 'enabled'].map((name) => ({ key: `velta.pro.${name}`, value: 'true' })) };
    await useChatProSettingsStore.getState().load();
    reply = { code: 200, data: [{ chatId: 'c3' }] };
    expect((await getHistory()).list[0]!.veltaMode).toBe('pro');
    expect(calls.at(-1)!.address).toBe('/bot/api/chats?limit=30&veltaMode=pro');
    useChatProSettingsStore.getState().reset();
  });

  test('takes over a changed title and pin, pinned chats on top', () => {
    const row = (chatId: string, time: number, pinnedAt: number | null = null): ChatHistoryItem => ({
      chatId,
      title: chatId,
      time,
      pinnedAt,
      isPinned: pinnedAt !== null,
    });
    const rows = [row('a', 1, 5), row('b', 9), row('c', 3)];
    const ids = (list: ChatHistoryItem[]) => list.map(({ chatId }) => chatId).join('');
    const pinned = applyChatMetaToHistory(rows, { chatId: 'c', overview: 'New', isPinned: true, pinnedAt: 7 });
    expect([ids(pinned), pinned[0]!.title]).toEqual(['cab', 'New']);
    const unpinned = applyChatMetaToHistory(rows, { chatId: 'a', overview: '', isPinned: false });
    expect([ids(unpinned), unpinned[2]]).toEqual(['bca', row('a', 1)]);
  });
});

test('a chat is remembered under the asked id and its own; a refused one gives nothing', async () => {
  reply = { code: 200, data: { chatId: 'new-id', veltaMode: 'pro', blocks: [] } };
  expect(await getChatHistoryMessage('old-id')).toMatchObject({ chatId: 'new-id' });
  expect(['old-id', 'new-id'].map(getRememberedChatVeltaMode)).toEqual(['pro', 'pro']);
  reply = { code: 404, data: { chatId: 'x', blocks: [] } };
  expect(await getChatHistoryMessage('x')).toBeNull();
  expect(await getChatHistoryMessage('..')).toBeNull();
});

test('changes fail with the reason of the service', async () => {
  await expect(updateChatTitle('c1', '  ')).rejects.toThrow('empty title');
  expect(calls).toEqual([]);
  reply = { code: 200, data: { chatId: 'c1' } };
  await updateChatTitle('c1', `${'x'.repeat(600)}`, 'pro');
  expect(calls[0]).toMatchObject({ method: 'PATCH', body: { overview: 'x'.repeat(500), veltaMode: 'pro' } });
  await deleteChat('c1', 'pro');
  await deleteChat('c1', 'normal');
  expect(calls.slice(1).map(({ address }) => address)).toEqual([
    '/bot/api/chats/c1?veltaMode=pro',
    '/bot/api/chats/c1',
  ]);
  reply = { code: 500, data: null, message: 'chat is locked' };
  await expect(deleteChat('c1')).rejects.toThrow('chat is locked');
  expect(await likeOrDislike('c1', 'b1', 'positive')).toEqual(reply);
  reply = { code: 200, data: null };
  await expect(deleteChat('c1')).rejects.toThrow('delete chat failed');
  expect(await batchGetMessages('b1')).toEqual([]);
  await expect(listNotificationEvents()).rejects.toThrow('list notification events failed');
  reply = { code: 200, data: { events: [1] } };
  expect(await listNotificationEvents('')).toEqual({ events: [1], cursor: null, hasMore: false });
});

test('skill cards are unwrapped, sorted, and speak the best language there is', async () => {
  const option = { optionId: 'o1', title: "Today's movers" };
  const cards = [
    { cardId: 's3', title: 'Third', sortOrder: 2 },
    { cardId: 's1', title: { 'zh-cn': '黄金', en: ' Gold ' }, icon: { type: 'image', value: ' /gold.png ' } },
    { cardId: 's2', title: 'Second', icon: { type: 'image', value: ' ' }, options: [option, { title: 'no id' }] },
    { cardId: 's4', title: { en: ' ' } },
    { title: 'no id' },
  ];
  reply = { code: 200, data: { data: { cards } } };
  const read = await getSkillCards('zh-Hant');
  expect(read.map(({ cardId }) => cardId)).toEqual(['s1', 's2', 's3']);
  expect(read[0]).toMatchObject({ title: 'Gold', icon: { type: 'image', value: '/gold.png' } });
  expect(read[1]).toMatchObject({ icon: null, options: [{ ...option, prompt: option.title, sortOrder: 0 }] });
  reply = { code: 500 };
  await expect(getSkillCards()).rejects.toThrow('get skill cards failed');
});
