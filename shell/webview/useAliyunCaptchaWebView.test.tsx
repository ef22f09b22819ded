import { act, fireEvent, render, screen, userEvent } from '@testing-library/react-native';
import { Pressable } from 'react-native';

import { setAnalyticsClient } from '@/analytics/delivery/sensorsClient';
import { CaptchaVerificationFailedError } from '@/session/signInService';

import { useAliyunCaptchaWebView } from './useAliyunCaptchaWebView';

jest.mock('react-native-webview', () => ({ WebView: require('react-native').View }));

jest.mock('expo-constants', () => ({
  ...jest.requireActual('expo-constants'),
  __esModule: true,
  default: { expoConfig: { extra: { localService: 'http://localhost:8080' } } },
}));

const asked: Promise<unknown>[] = [];
function Screen() {
  const { requestAliyunCaptchaToken, captchaModal } = useAliyunCaptchaWebView('en');
  return (
    <>
      <Pressable
        aria-label="ask"
        onPress={() => asked.push(requestAliyunCaptchaToken().catch((error: unknown) => error))}
      />
      {captchaModal}
    </>
  );
}

/** Asks for a captcha; the outcome is a token or an error. */
function request() {
  fireEvent.press(screen.getByLabelText('ask'));
  return asked.at(-1);
}
const page = () => screen.getByTestId('captcha-page');
const post = (message: object | string) =>
  fireEvent(page(), 'message', {
    nativeEvent: { data: typeof message === 'string' ? message : JSON.stringify(message) },
  });

beforeEach(() => {
  setAnalyticsClient(null);
  render(<Screen />);
});

test.each([
  ['a pass', { ok: true, securityToken: 'token-1' }, 'token-1'],
  ['closed by the person', { ok: false, message: 'captcha_user_closed' }, undefined],
  ['no reason given', { ok: false }, undefined],
  ['a failure', { ok: false, message: 'captcha_sdk_error' }, new CaptchaVerificationFailedError()],
])('%s', async (_name, message, expected) => {
  const outcome = request();
  post('no JSON');
  post({ ok: true, securityToken: '' });
  post(message);
  expect(await outcome).toEqual(expected);
  expect(screen.queryByTestId('captcha-page')).toBeNull();
});

test('the page stays hidden until the captcha is there; a tap before that gives up', async () => {
  jest.useFakeTimers();
  const hidden = () => page().props.style.flat().at(-1).opacity === 0;
  request();
  post({ type: 'bridge-status', phase: 'captcha-visible' });
  act(() => jest.advanceTimersByTime(279));
  expect(hidden()).toBe(true);
  act(() => jest.advanceTimersByTime(1));
  expect(hidden()).toBe(false);
  fireEvent(page(), 'loadStart');
  expect(hidden()).toBe(false);

  const second = request();
  jest.useRealTimers();
  post({ ok: false });
  await second;
  const third = request();
  await userEvent.press(screen.getByRole('button', { name: 'Captcha cancelled' }));
  expect(await third).toBeUndefined();
});

test('a page that can not be loaded says why, and counts as given up', async () => {
  const outcome = request();
  fireEvent(page(), 'httpError', { nativeEvent: { statusCode: 502, description: '' } });
  expect(screen.getByText('HTTP 502:')).toBeTruthy();
  await userEvent.press(screen.getByRole('button', { name: 'OK' }));
  expect(await outcome).toBeUndefined();
});

test('nobody waits for a captcha that a new one has replaced, or whose screen has gone', async () => {
  const first = request();
  const second = request();
  expect(await first).toBeUndefined();
  screen.unmount();
  expect(await second).toBeUndefined();
});
