import AsyncStorage from '@react-native-async-storage/async-storage';
import { act, render, screen, userEvent } from '@testing-library/react-native';
import { Text } from 'react-native';

import { recordReports } from '@/analytics/testClient';
import { useLocaleStore } from '@/i18n/localeStore';
import { useAuthStore } from '@/session/authStore';
import { createOnboardingProgress } from '@/session/onboarding/onboardingModel';
import { useOnboardingStore } from '@/session/onboarding/onboardingStore';
import { useThemeStore } from '@/shell/ui-kit/theme';

import { WithAuthGuard } from './AuthGuard';

let mockSegments: string[];
const mockRedirects: string[] = [];
jest.mock('expo-router', () => ({
  useSegments: () => mockSegments,
  Redirect: ({ href }: { href: string }) => {
    mockRedirects.push(href);
    return null;
  },
}));

let events: ReturnType<typeof recordReports>['events'];
const KEY = 'velta:onboarding:v1:production:42';
const show = async () => {
  render(
    <WithAuthGuard>
      <Text>content</Text>
    </WithAuthGuard>,
  );
  await act(async () => {});
};

beforeEach(async () => {
  await AsyncStorage.clear();
  mockSegments = ['(tabs)', 'home'];
  mockRedirects.length = 0;
  ({ events } = recordReports());
  useAuthStore.setState({ userId: '42', token: 'token-42', hydrated: true, signingOut: false });
  useLocaleStore.setState({ hydrated: true, locale: 'en' });
  useThemeStore.setState({ hydrated: true });
  useOnboardingStore.setState({ userId: null, ready: false, progress: null, error: false });
});

test('a signed-in person sees the content, once the start is complete', async () => {
  useLocaleStore.setState({ hydrated: false });
  await show();
  expect(screen.queryByText('content')).toBeNull();
  await act(async () => useLocaleStore.setState({ hydrated: true }));
  expect(screen.getByText('content')).toBeTruthy();
  expect(mockRedirects).toEqual([]);
});

test('nobody signed in: the sign-in screens, and a report of what was wanted', async () => {
  useAuthStore.setState({ userId: null, token: null });
  mockSegments = ['(settings)', 'me'];
  await show();
  expect(mockRedirects).toContain('/(auth)');
  expect(events).toEqual([
    ['auth_gate_view', expect.objectContaining({ gate_target: 'account', entry_point: 'auth_guard' })],
  ]);
});

test('a running sign-out leads away by itself', async () => {
  useAuthStore.setState({ userId: null, token: null, signingOut: true });
  await show();
  expect(mockRedirects).toEqual([]);
});

test('an unfinished questionnaire comes first, except on its own screen', async () => {
  await AsyncStorage.setItem(KEY, JSON.stringify({ ...createOnboardingProgress(), step: 3 }));
  await show();
  expect(mockRedirects).toContain('/onboarding');
  mockSegments = ['onboarding'];
  await show();
  expect(screen.getByText('content')).toBeTruthy();
});

test('an unreadable record does not lock anybody out', async () => {
  await AsyncStorage.setItem(KEY, '{');
  await show();
  await userEvent.press(screen.getByRole('button', { name: 'Try again' }));
  expect(await screen.findByText('content')).toBeTruthy();
});
