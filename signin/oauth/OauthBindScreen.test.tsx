import { mapOauthBindError } from './OauthBindScreen';

jest.mock('react-native-webview', () => ({ WebView: require('react-native').View }));

const translate = (key: string) => key;

test.each([
  [new Error('chat.authExpired'), 'velta-login-bind-failed'],
  [{ message: 'authExpired' }, 'velta-login-bind-failed'],
  [{ message: 'some-area.text_key.2' }, 'velta-login-bind-failed'],
  [{ message: '  ' }, 'velta-login-bind-failed'],
  ['a text', 'velta-login-bind-failed'],
  [undefined, 'velta-login-bind-failed'],
  [new Error(' Wrong code. Try again. '), 'Wrong code. Try again.'],
  [{ message: 'oauth login failed' }, 'oauth login failed'],
])('%p is shown as "%s"', (failure, text) => {
  expect(mapOauthBindError(failure, translate)).toBe(text);
});
