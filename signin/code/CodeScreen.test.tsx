/*
 * Runs CodeScreen inside a router with the session and cooldown stores, while answerCalls replies
 * to the service calls and lists them. The tests type into the labelled field, move the fake
 * clock, and then look at the path, the list of calls or the stores. Typing is enough to start a
 * sign-in, as the screen submits a complete code by itself.
 */
import AsyncStorage from '@react-native-async-storage/async-storage';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { Stack, usePathname } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { Text } from 'react-native';

import { markAppsFlyerAttributionSettled } from '@/analytics/delivery/attributionSettle';
import { playAppState } from '@/platform/testAppState';
import { resetSecureStore } from '@/platform/testSecureStore';
import { CaptchaType } from '@/service/api/enums';
import { muteConsole } from '@/service/testConsole';
import { answerCalls } from '@/service/testService';
import { useToastStore } from '@/service/toast/globalToast';
import { useAuthStore } from '@/session/authStore';
import { beginSignIn } from '@/session/signInAttempt';
import { ThemeContextProvider } from '@/shell/start/ThemeContextProvider';

import { CHECK_CODE, FIND_ACCOUNT, LOG_IN, REGISTER } from '../testCalls';
import { CodeScreen } from './CodeScreen';
import { useVerifyCodeCooldownStore } from './verifyCodeCooldownStore';

const Screen = () => null;
/**
 * The path is written outside the Stack, so it can be read whichever route is open.
 */
const Root = () => (
  <ThemeContextProvider>
    <Text testID="path">{usePathname()}</Text>
    <Stack />
  </ThemeContextProvider>
);
/**
 * The screen reads its account from these parameters. The countdown shows only if they match the
 * kind and identity given to markSent.
 */
const open = () =>
  renderRouter(
    { _layout: Root, code: CodeScreen, onboarding: Screen, '(tabs)/home': Screen },
    { initialUrl: '/code?identity=ann%40example.com&accountType=2&displayLabel=ann%40example.com' },
  );
/**
 * Looked up anew at each call, because the field is replaced when the app becomes active again.
 */
const field = () => screen.getByLabelText('Enter verification code');
/**
 * Sets the whole text, so a second call replaces the first code and does not add to it.
 */
const type = (code: string) => fireEvent.changeText(field(), code);

// As after the start of the app: no invite code is on its way.
beforeAll(markAppsFlyerAttributionSettled);

let changeAppState: ReturnType<typeof playAppState>;
// The stores live as long as the module. A toast or cooldown left by one test would otherwise show
// up in the next.
beforeEach(async () => {
  jest.useFakeTimers();
  resetSecureStore();
  await AsyncStorage.clear();
  muteConsole();
  changeAppState = playAppState();
  useToastStore.setState({ toast: null });
  useVerifyCodeCooldownStore.getState().clear();
});

test('a new person: the onboarding record is there before the sign-in, and the questions open', async () => {
  const calls = answerCalls({
    [CHECK_CODE]: { data: { accessToken: 'checked' } },
    [FIND_ACCOUNT]: { data: { existent: false } },
    // The token is built from the request, so 'checked CN' at the end proves that the checked
    // access token and the region both arrived here.
    [REGISTER]: ({ accessToken, region }) => ({ data: { token: `${accessToken} ${region}`, userId: 43 } }),
  });
  let recordsAtSignIn: readonly string[] = [];
  // Reads the storage keys when the user id appears. The check below is therefore about order, not
  // just about the record being there in the end.
  const stop = useAuthStore.subscribe(async ({ userId }) => {
    if (userId) recordsAtSignIn = await AsyncStorage.getAllKeys();
  });
  open();
  // Five digits submit nothing: the expected list holds CHECK_CODE once.
  type('12345');
  type('123456');
  await waitFor(() => expect(screen.getByTestId('path')).toHaveTextContent('/onboarding'));
  stop();
  // LOG_IN is in the filter so that the comparison also fails if a new person is logged in instead
  // of registered.
  expect(calls.filter((call) => [CHECK_CODE, FIND_ACCOUNT, REGISTER, LOG_IN].includes(call))).toEqual([
    CHECK_CODE,
    FIND_ACCOUNT,
    REGISTER,
  ]);
  expect(recordsAtSignIn).toContainEqual(expect.stringMatching(/onboarding.*:43$/));
  expect(useAuthStore.getState()).toMatchObject({ userId: '43', token: 'checked CN' });
});

test('who goes back while the code is checked is not registered', async () => {
  const calls = answerCalls({
    [CHECK_CODE]: { data: { accessToken: 'checked' } },
    [FIND_ACCOUNT]: { data: { existent: false } },
  });
  const { unmount } = open();
  type('123456');
  unmount();
  // Gives a late registration ten seconds to turn up before its absence is checked. The lookup may
  // still run after the screen has gone; creating the account may not.
  await act(() => jest.advanceTimersByTimeAsync(10_000));
  expect(calls).toContain(FIND_ACCOUNT);
  expect(calls).not.toContain(REGISTER);
});

test('who has begun to sign in elsewhere is not led into the first account', async () => {
  const questions = 'GET /configuration/api/question';
  const calls = answerCalls({
    [CHECK_CODE]: { data: { accessToken: 'checked' } },
    [FIND_ACCOUNT]: { data: { existent: true } },
    [LOG_IN]: { data: { token: 'token-7', userId: '7' } },
    // Starts a rival attempt after the log-in was answered but before the screen is left, so the
    // first attempt is outdated at its last step.
    [questions]: () => {
      beginSignIn();
      return { code: 500 };
    },
  });
  open();
  type('123456');
  await waitFor(() => expect(calls).toContain(questions));
  await act(() => jest.advanceTimersByTimeAsync(10_000));
  expect(screen.getByTestId('path')).toHaveTextContent('/code');
});

test('a refused code is shown, taken away, and may be tried again', async () => {
  const calls = answerCalls({ [CHECK_CODE]: { code: 1010005, message: 'wrong' } });
  open();
  type('000000');
  await waitFor(() => expect(useToastStore.getState().toast).not.toBeNull());
  expect(field().props.value).toBe('000000');
  // Matches the time the red cells stay. Emptying the field also resets the submitted mark, which
  // is why the same six digits can go out a second time.
  act(() => jest.advanceTimersByTime(420));
  expect(field().props.value).toBe('');
  type('000000');
  await waitFor(() => expect(calls.filter((call) => call === CHECK_CODE)).toHaveLength(2));
});

test('the countdown goes on while the app is away, and the typed digits stay', () => {
  answerCalls({});
  useVerifyCodeCooldownStore.getState().markSent(CaptchaType.email, 'ann@example.com');
  // 60 - 10.4 leaves 49.6 seconds, shown rounded up as 50.
  jest.advanceTimersByTime(10_400);
  open();
  expect(screen.getByText('Resend in 50s')).toBeTruthy();
  type('12');
  // Timers stand still in the background, the clock does not.
  jest.setSystemTime(Date.now() + 20_000);
  // Now 30.4 seconds have passed and 29.6 are left, shown as 30. Without the new reading on
  // 'active' the text would still say 50.
  act(() => changeAppState('active'));
  expect(screen.getByText('Resend in 30s')).toBeTruthy();
  expect(field().props.value).toBe('12');
  act(() => jest.advanceTimersByTime(30_000));
  expect(screen.getByText('Resend code')).toBeTruthy();
});
