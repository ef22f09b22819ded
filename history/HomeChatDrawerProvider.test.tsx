import { act } from '@testing-library/react-native';
import { Slot } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { useEffect } from 'react';

import { useChatMsgStore } from '@/chat/engine/chatStores';
import { chatSessionRegistry } from '@/chat/engine/sessionRegistry';
import { useChatProSettingsStore } from '@/service/proSettings';
import { playService } from '@/service/testService';
import { useAuthStore } from '@/session/authStore';
import { resolvePendingPrivacyConsent, usePrivacyPolicyConsentStore } from '@/shell/consent/consentStore';

import { type HomeChatDrawerContextValue, HomeChatDrawerProvider, useHomeChatDrawer } from './HomeChatDrawerProvider';
import { isSameChatSession } from './isSameChatSession';

let drawer: HomeChatDrawerContextValue;
let listReads: number;

function Screen() {
  const value = useHomeChatDrawer();
  useEffect(() => {
    drawer = value;
  });
  return null;
}

async function open(initialUrl: string) {
  const layout = () => (
    <HomeChatDrawerProvider>
      <Slot />
    </HomeChatDrawerProvider>
  );
  const routes = {
    _layout: layout,
    '(tabs)/home': Screen,
    '(tabs)/chat/index': Screen,
    '(tabs)/chat/[chatId]': Screen,
  };
  const { getPathname } = renderRouter(routes, { initialUrl });
  await act(async () => {});
  return getPathname;
}

beforeEach(() => {
  listReads = 0;
  playService(({ path }) => {
    if (path === '/bot/api/chats') listReads += 1;
    return { code: 200, data: [] };
  });
  jest.spyOn(console, 'info').mockImplementation();
  useAuthStore.setState({ userId: '42', token: 'token-42' });
  useChatProSettingsStore.setState({ isProEnabled: false });
  usePrivacyPolicyConsentStore.setState({ userId: '42', status: 'agreed' });
  useChatMsgStore.getState().clearStore();
});

test('a chat opens at the found message, once the person has agreed to the privacy policy', async () => {
  usePrivacyPolicyConsentStore.setState({ status: 'not_agreed' });
  const pathname = await open('/home');
  const refused = drawer.selectHistoryItem('c', 'b');
  await act(async () => {});
  resolvePendingPrivacyConsent(false);
  await act(() => refused);
  expect([pathname(), chatSessionRegistry.get('c')]).toEqual(['/home', undefined]);

  usePrivacyPolicyConsentStore.setState({ status: 'agreed' });
  await act(() => drawer.selectHistoryItem('c', 'b'));
  expect([pathname(), drawer.activeRouteChatId]).toEqual(['/chat/c', 'c']);
  expect(useChatMsgStore.getState()).toMatchObject({
    activeRouteChatId: 'c',
    pendingScrollTarget: { chatId: 'c', blockId: 'b' },
  });
});

test('a switch of the Pro mode shows the chats of that mode, if somebody is signed in', async () => {
  await useChatProSettingsStore.getState().load();
  await open('/home');
  expect(listReads).toBe(0);
  await act(async () => useChatProSettingsStore.setState({ isProEnabled: true }));
  expect(listReads).toBe(1);
  await act(async () => useAuthStore.setState({ userId: null, token: null }));
  await act(async () => useChatProSettingsStore.setState({ isProEnabled: false }));
  expect(listReads).toBe(1);
});

test('a draft and the chat that came of it are one conversation', () => {
  const message = { blockId: 'b', role: 'user', message: 'Hello', createTime: 1, updateTime: 1 } as const;
  chatSessionRegistry.getOrCreate('draft-1').setMessages([{ ...message, chatId: 'real' }]);
  expect(isSameChatSession('draft-1', 'real')).toBe(true);
  expect(isSameChatSession('real', 'draft-1')).toBe(true);
  expect(isSameChatSession('other', 'draft-1')).toBe(false);
  expect([isSameChatSession(' ', 'real'), isSameChatSession('real')]).toEqual([false, false]);
});
