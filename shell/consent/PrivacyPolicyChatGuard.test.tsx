import { router, Tabs } from 'expo-router';
import { act, fireEvent, renderRouter, screen } from 'expo-router/testing-library';
import { Text } from 'react-native';

import { useAuthStore } from '@/session/authStore';

import { usePrivacyPolicyConsentStore } from './consentStore';
import { PrivacyPolicyChatGuard } from './PrivacyPolicyChatGuard';

test('who closes the sheet lands at home, and is asked again at the next visit', () => {
  useAuthStore.setState({ userId: '42', token: 'token-42' });
  usePrivacyPolicyConsentStore.setState({ userId: '42', status: 'not_agreed' });
  const { getPathname } = renderRouter(
    {
      '(tabs)/_layout': () => <Tabs />,
      '(tabs)/home': () => <Text>Home</Text>,
      '(tabs)/chat': () => (
        <PrivacyPolicyChatGuard>
          <Text>Chat</Text>
        </PrivacyPolicyChatGuard>
      ),
    },
    { initialUrl: '/chat' },
  );
  const dimmedArea = () => screen.queryByTestId('consent-backdrop', { includeHiddenElements: true });
  expect(dimmedArea()).toBeTruthy();
  fireEvent.press(dimmedArea()!);
  expect(dimmedArea()).toBeNull();
  expect(getPathname()).toBe('/home');

  act(() => router.navigate('/chat'));
  expect(dimmedArea()).toBeTruthy();
  act(() => usePrivacyPolicyConsentStore.setState({ status: 'agreed' }));
  expect(screen.getByText('Chat')).toBeTruthy();
});
