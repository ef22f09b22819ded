import { render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';

import { AuthFontsGate } from './AuthFontsGate';
import { authStatusBarStyle } from './AuthLayout';

let mockFonts: [boolean, Error | null];
jest.mock('expo-font', () => ({ ...jest.requireActual('expo-font'), useFonts: () => mockFonts }));

test.each([
  [['(auth)'], false, 'light'],
  [['(auth)', 'account'], false, 'dark'],
  [['(auth)', 'code'], false, 'dark'],
  [['(auth)', 'oauth-bind'], true, 'light'],
  [['(tabs)', 'home'], false, 'dark'],
] as const)('the status bar over %p', (segments, isDark, style) => {
  expect(authStatusBarStyle(segments, isDark)).toBe(style);
});

test.each([
  ['waits for the fonts', [false, null], false],
  ['opens when they are there', [true, null], true],
  ['opens when one cannot be loaded', [false, new Error('no such file')], true],
] as [string, typeof mockFonts, boolean][])('the gate %s', (_name, fonts, open) => {
  mockFonts = fonts;
  render(
    <AuthFontsGate>
      <Text>Welcome</Text>
    </AuthFontsGate>,
  );
  expect(screen.queryByText('Welcome') !== null).toBe(open);
});
