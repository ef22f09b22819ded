import { type Href, router, Stack } from 'expo-router';
import { act, renderRouter } from 'expo-router/testing-library';
import { Text } from 'react-native';

import { GoogleOAuthCallbackScreen } from './GoogleOAuthCallbackScreen';
import { QuintaraOAuthCallbackScreen } from './QuintaraOAuthCallbackScreen';

const ROUTES = {
  _layout: () => <Stack />,
  index: () => <Text>Home</Text>,
  '(auth)/account': () => <Text>Sign in</Text>,
  '(settings)/account': () => <Text>Account</Text>,
  'oauth/google/callback': GoogleOAuthCallbackScreen,
  'oauth/quintara/callback': QuintaraOAuthCallbackScreen,
};

// Nobody may be left on a callback's blank route.
test.each([
  ['/oauth/google/callback', '(auth)'],
  ['/oauth/quintara/callback?status=error&message=no', '(settings)'],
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
