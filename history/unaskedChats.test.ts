import { useAuthStore } from '@/session/authStore';

import {
  addUnaskedChat,
  changeUnaskedChat,
  forgetUnaskedChats,
  useUnaskedChatStore,
  withUnaskedChats,
} from './unaskedChats';

const settle = () => new Promise((resolve) => setTimeout(resolve));
const row = (chatId: string, veltaMode?: 'pro') => ({ chatId, title: chatId, time: 1, veltaMode });
const shown = (userId: string, isPro = false, listed = [row('old')]) =>
  withUnaskedChats(listed, useUnaskedChatStore.getState().chats, { userId, isPro }).map(({ title }) => title);

test('a chat in which nothing has been asked keeps its row on the device until the service lists it', async () => {
  useAuthStore.setState({ userId: '1' });
  addUnaskedChat(row('a'));
  addUnaskedChat(row('b', 'pro'));
  changeUnaskedChat({ chatId: 'a', overview: 'Renamed' });
  await settle();
  expect([shown('1'), shown('1', true), shown('2')]).toEqual([['b', 'Renamed', 'old'], ['b', 'old'], ['old']]);
  expect(shown('1', false, [row('b')])).toEqual(['Renamed', 'b']);

  await jest.isolateModulesAsync(async () => {
    const nextProcess = require('./unaskedChats') as typeof import('./unaskedChats');
    await nextProcess.readUnaskedChats();
    expect(nextProcess.useUnaskedChatStore.getState().chats.map(({ title }) => title)).toEqual(['b', 'Renamed']);
  });

  forgetUnaskedChats(['a', 'b']);
  await settle();
  expect(shown('1')).toEqual(['old']);
});
