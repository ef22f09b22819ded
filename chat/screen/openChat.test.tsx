import { act } from '@testing-library/react-native';
import { type Href, router, Stack, useLocalSearchParams } from 'expo-router';
import { Drawer } from 'expo-router/drawer';
import { renderRouter } from 'expo-router/testing-library';
import { useEffect } from 'react';

import { playService } from '@/service/testService';

import { ChatStackLayout } from './ChatStackLayout';
import { openChat } from './openChat';

const mounted: string[] = [];

function useMounted(name: string) {
  useEffect(() => {
    mounted.push(name);
    return () => void mounted.splice(mounted.indexOf(name), 1);
  }, [name]);
}

function Chat() {
  useMounted(useLocalSearchParams<{ chatId?: string }>().chatId ?? 'new');
  return null;
}

function Tabs() {
  useMounted('tabs');
  return (
    <Drawer drawerContent={() => null} screenOptions={{ headerShown: false }}>
      <Drawer.Screen name="home" />
      <Drawer.Screen name="chat" />
    </Drawer>
  );
}

const go = (move: () => unknown) => act(async () => void move());
const ways = { openChat: () => openChat('b'), push: () => router.push('/chat/b') };

describe.each(Object.entries(ways))('by %s', (_way, openOther) => {
  test.each([[[]], [['/home']], [['/home', '/chat']], [['/favorites']], [['/favorites', '/browser']]])(
    'a chat opened after %j is the only one, and back leads home',
    async (detour: string[]) => {
      playService(() => ({ code: 200 }));
      const app = renderRouter(
        {
          _layout: () => <Stack />,
          '(tabs)/_layout': Tabs,
          '(tabs)/home': () => null,
          '(tabs)/chat/_layout': ChatStackLayout,
          '(tabs)/chat/index': Chat,
          '(tabs)/chat/[chatId]': Chat,
          favorites: () => null,
          browser: () => null,
        },
        { initialUrl: '/home' },
      );
      await go(() => openChat('a'));
      for (const href of detour) await go(() => router.push(href as Href));
      await go(openOther);
      expect([app.getPathname(), mounted.toSorted()]).toEqual(['/chat/b', ['b', 'tabs']]);
      await go(router.back);
      expect([app.getPathname(), mounted, router.canGoBack()]).toEqual(['/home', ['tabs'], false]);
    },
  );
});
