import { act, fireEvent } from '@testing-library/react-native';
import { renderRouter, screen } from 'expo-router/testing-library';
import { Linking } from 'react-native';

import { BrowserPageScreen } from './BrowserScreen';
import { browserHref } from './openBrowser';

jest.mock('react-native-webview', () => ({ WebView: require('react-native').View }));

const mockExtra: { localService?: string } = {};
jest.mock('expo-constants', () => ({
  ...jest.requireActual('expo-constants'),
  __esModule: true,
  default: {
    expoConfig: {
      get extra() {
        return mockExtra;
      },
    },
  },
}));

const opened = jest.spyOn(Linking, 'openURL').mockResolvedValue(true);

const START = 'https://news.example/';
const HTTP = 'http://old.example/a';

const page = () => screen.root.find(({ props }) => 'onShouldStartLoadWithRequest' in props).props;

beforeEach(() => {
  opened.mockClear();
  const { url } = browserHref(START).params;
  renderRouter({ browser: BrowserPageScreen }, { initialUrl: `/browser?url=${encodeURIComponent(url)}` });
});

test.each([
  // address, how the page gets there, whether it loads, whether the system opens it
  ['https://news.example/b', 'click', true, false],
  [HTTP, 'click', false, true],
  [HTTP, 'other', true, false],
  ['mailto:a@news.example', 'other', false, true],
  ['market://details', 'click', false, false],
])('%s by %s', (url, navigationType, loads, opens) => {
  expect(page().onShouldStartLoadWithRequest({ url, navigationType })).toBe(loads);
  expect(opened.mock.calls).toEqual(opens ? [[url]] : []);
});

test('a build that may load http does so', () => {
  mockExtra.localService = 'http://localhost:8080';
  expect(page().onShouldStartLoadWithRequest({ url: HTTP, navigationType: 'click' })).toBe(true);
  delete mockExtra.localService;
});

test.each([
  [HTTP, HTTP],
  ['https://news.example/b', START],
])('after a failure at %s, the button leads to %s', (url, target) => {
  act(() => page().onError({ nativeEvent: { url, code: -1, description: 'net::ERR_CLEARTEXT_NOT_PERMITTED' } }));
  fireEvent.press(screen.getByRole('button', { name: 'Open in browser' }));
  expect(opened.mock.calls).toEqual([[target]]);
});
