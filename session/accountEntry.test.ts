import AsyncStorage from '@react-native-async-storage/async-storage';

import { resetSecureStore } from '@/platform/testSecureStore';
import { muteConsole } from '@/service/testConsole';
import { playService } from '@/service/testService';

import { logIn, signUp } from './accountEntry';
import { useAuthStore } from './authStore';
import { registerLogoutStep } from './logoutSteps';
import { useOnboardingStore } from './onboarding/onboardingStore';
import { beginSignIn, SignInOutdatedError } from './signInAttempt';

const signedIn = () => useAuthStore.getState().userId;
/** Lets the reply to each account arrive when the test wants it. */
const arrive: Record<string, () => void> = {};

beforeEach(async () => {
  muteConsole();
  resetSecureStore();
  await AsyncStorage.clear();
  await useAuthStore.getState().logout();
  playService(async ({ body }) => {
    const name = (body as { accessToken?: string } | undefined)?.accessToken;
    if (name) await new Promise<void>((resolve) => (arrive[name] = resolve));
    return { code: 200, data: { userId: name, token: `token of ${name}` } };
  });
});

const account = (name: string, isWanted = beginSignIn()) => ({
  accessToken: name,
  identity: `${name}@example.com`,
  region: 'HK',
  setAuth: useAuthStore.getState().setAuth,
  isWanted,
});
const settle = () => new Promise((resolve) => setTimeout(resolve, 20));

test.each([
  ['sign-in', logIn],
  ['registration', (late: ReturnType<typeof account>) => signUp(late, '', 'failed')],
])('a late %s does not take the place of a newer one', async (_name, enter) => {
  const late = enter(account('7'), 'failed').catch((error: unknown) => error);
  await settle();
  const next = logIn(account('42'), 'failed');
  await settle();
  arrive['42']!();
  await next;
  arrive['7']!();
  expect(await late).toBeInstanceOf(SignInOutdatedError);
  expect(signedIn()).toBe('42');
  expect(useOnboardingStore.getState().userId).not.toBe('7');
});

test('who has left the screen is not signed in', async () => {
  let isThere = true;
  const late = logIn(
    account(
      '7',
      beginSignIn(() => isThere),
    ),
    'failed',
  ).catch((error: unknown) => error);
  await settle();
  isThere = false;
  arrive['7']!();
  expect(await late).toBeInstanceOf(SignInOutdatedError);
  expect(signedIn()).toBeNull();
});

test('another account after one that has just signed in finds nothing of it', async () => {
  const reset = jest.fn();
  registerLogoutStep('chatSessions', reset);
  for (const name of ['7', '42']) {
    const entered = logIn(account(name), 'failed');
    await settle();
    arrive[name]!();
    await entered;
  }
  expect([signedIn(), reset.mock.calls]).toEqual(['42', [['7']]]);
});
