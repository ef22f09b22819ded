import { type Href, router, Stack } from 'expo-router';
import { act, renderRouter } from 'expo-router/testing-library';
import { Text } from 'react-native';

import { setPendingQuintaraAuthReturnTo } from '@/quintara-link/returnTarget';
import { playService } from '@/service/testService';

import { GoogleOAuthCallbackScreen } from './GoogleOAuthCallbackScreen';
import { QuintaraOAuthCallbackScreen } from './QuintaraOAuthCallbackScreen';

const ROUTES = {
  _layout: () => <Stack />,
  index: () => <Text>Home</Text>,
  '(auth)/account': () => <Text>Sign in</Text>,
  '(settings)/account': () => <Text>Account</Text>,
  '(tabs)/chat/[chatId]': () => <Text>Chat</Text>,
  'oauth/google/callback': GoogleOAuthCallbackScreen,
  'oauth/quintara/callback': QuintaraOAuthCallbackScreen,
};

// Nobody may be left on a callback's blank route.
test.each([
  ['/oauth/google/callback', '(auth)'],
  ['/oauth/quintara/callback?status=cancelled', undefined],
  ['/oauth/quintara/callback', undefined],
])('%s goes back, or on where there is nothing to go back to', async (callback, onward) => {
  jest.useFakeTimers();
  const settle = () => act(() => jest.advanceTimersByTimeAsync(50));
  const { getPathname, unmount } = renderRouter(ROUTES, { initialUrl: '/' });
  act(() => router.push(callback as Href));
  await settle();
  expect(getPathname()).toBe('/');
  unmount();

  if (!onward) return;
  const { getSegments } = renderRouter(ROUTES, { initialUrl: callback });
  await settle();
  expect(getSegments()).toEqual([onward, 'account']);
});

test('the result of a link leads to where it began, else to the account; its repeat goes back', async () => {
  jest.useFakeTimers();
  playService(() => ({ code: 200 }));
  const { getPathname } = renderRouter(ROUTES, { initialUrl: '/' });
  async function arrive(query: string) {
    act(() => router.push(`/oauth/quintara/callback?${query}` as Href));
    await act(() => jest.advanceTimersByTimeAsync(50));
    return getPathname();
  }

  setPendingQuintaraAuthReturnTo({ source: 'chat', chatId: 'c1' });
  expect(await arrive('status=success&code=a')).toBe('/chat/c1');
  expect(await arrive('status=success&code=a')).toBe('/chat/c1');
  expect(await arrive('status=error&message=no')).toBe('/account');
});
