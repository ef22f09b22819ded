import '@/i18n/translator';

import AsyncStorage from '@react-native-async-storage/async-storage';
import { act, fireEvent, render, renderHook, screen } from '@testing-library/react-native';

import { recordReports } from '@/analytics/testClient';
import { pushLibrary } from '@/platform/testPush';
import { muteConsole } from '@/service/testConsole';
import { answerCalls } from '@/service/testService';
import { useAuthStore } from '@/session/authStore';
import { createOnboardingProgress, type OnboardingProgress } from '@/session/onboarding/onboardingModel';
import { useOnboardingStore } from '@/session/onboarding/onboardingStore';
import { OnPhone } from '@/shell/testPhone';

import { OnboardingScreen } from './OnboardingScreen';
import { onboardingProgressMeta } from './ProgressHeader';
import { ONBOARDING_QUESTIONS, QUESTIONS, STORE_ANSWER } from './testQuestions';
import { useOnboardingController } from './useOnboardingController';

const SAVE_PROFILE = 'PUT /profile/api/users/profile';
const SAVE_FAILED = "Couldn't save your progress. Please try again.";

const record = () => useOnboardingStore.getState().progress;
const useRecord = () => useOnboardingStore((state) => state.progress) ?? createOnboardingProgress();
const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));
const setItem = jest.mocked(AsyncStorage.setItem);
const Screen = () => <OnboardingScreen userId="42" progress={useRecord()} />;

let events: ReturnType<typeof recordReports>['events'];
const reported = (name: string) => events.filter(([event]) => event === name).map(([, properties]) => properties);

async function open(fields: Partial<OnboardingProgress>) {
  useOnboardingStore.setState({ progress: { ...createOnboardingProgress(), ...fields } });
  render(<Screen />, { wrapper: OnPhone });
  await pass(0);
}

async function control() {
  const { result, unmount } = renderHook(() => useOnboardingController('42', useRecord()));
  await pass(0);
  return { result, unmount };
}

beforeEach(() => {
  jest.useFakeTimers();
  muteConsole();
  ({ events } = recordReports());
  setItem.mockResolvedValue();
  pushLibrary.getPermissionsAsync.mockResolvedValue({ granted: false, canAskAgain: true });
  useAuthStore.setState({ userId: '42', user: null });
  useOnboardingStore.setState({ userId: '42', ready: true, progress: createOnboardingProgress() });
});

afterEach(() => jest.useRealTimers());

describe('an answer', () => {
  it('is sent once for a double press, and the next question follows the leaving motion', async () => {
    const calls = answerCalls({ [QUESTIONS]: { data: ONBOARDING_QUESTIONS } });
    const { submit } = (await control()).result.current;
    act(() => void Promise.all([submit(['pro']), submit(['pro'])]));
    await pass(179);
    expect(calls).toEqual([QUESTIONS, STORE_ANSWER]);
    expect(record()?.step).toBe(0);
    await pass(1);
    expect(record()?.step).toBe(1);
    expect(reported('onboarding_step_submit')).toMatchObject([{ step_index: 1, step_id: 'experience', answer: 'pro' }]);
  });

  it.each(['another user has signed in', 'the screen has gone'])('leads nowhere once %s', async (change) => {
    const slowly = () => new Promise<object>((resolve) => setTimeout(() => resolve({}), 500));
    answerCalls({ [QUESTIONS]: { data: ONBOARDING_QUESTIONS }, [STORE_ANSWER]: slowly });
    const { result, unmount } = await control();
    act(() => void result.current.submit(['pro']));
    await pass(100);
    if (change === 'the screen has gone') unmount();
    else useAuthStore.setState({ userId: '43' });
    await pass(1000);
    expect(record()?.step).toBe(0);
    expect(result.current.error).toBe(false);
  });
});

it('shows the chosen markets as tokens, which leave when they are unchosen', async () => {
  await open({ step: 1 });
  const toggle = (name: RegExp) => fireEvent.press(screen.getByRole('checkbox', { name }));
  toggle(/^ETF & Macro/);
  toggle(/^Options/);
  expect(screen.getByText('Global view. Integrating multi-market data...')).toBeTruthy();
  toggle(/^ETF & Macro/);
  expect(screen.getByText('Advanced player. Greeks engine loaded.').props.accessibilityLiveRegion).toBe('polite');
  await pass(179);
  expect(screen.getByText('ETF')).toBeTruthy();
  await pass(1);
  expect(screen.queryByText('ETF')).toBeNull();
});

describe('the notification step', () => {
  it('asks by itself after a moment, and after a failure only when told to', async () => {
    pushLibrary.requestPermissionsAsync.mockRejectedValueOnce(new Error('no activity'));
    await open({ step: 4 });
    await pass(449);
    expect(pushLibrary.requestPermissionsAsync).not.toHaveBeenCalled();
    await pass(1);
    await pass(5000);
    expect(pushLibrary.requestPermissionsAsync).toHaveBeenCalledTimes(1);
    press('Try again');
    await pass(0);
    expect(record()).toMatchObject({ step: 5, notificationStatus: 'granted' });
  });

  it('asks nothing of a person who goes back in time', async () => {
    await open({ step: 4 });
    await pass(300);
    press('Back');
    await pass(1000);
    expect(pushLibrary.requestPermissionsAsync).not.toHaveBeenCalled();
  });

  it('ends in the error line, not in a circle, when its skipping cannot be stored', async () => {
    pushLibrary.getPermissionsAsync.mockResolvedValue({ granted: false, canAskAgain: false });
    setItem.mockImplementation(() => new Promise((_, reject) => setTimeout(reject, 10, new Error('disk full'))));
    await open({ step: 4 });
    for (let turn = 0; turn < 100; turn++) await pass(10);
    expect(screen.getByText(SAVE_FAILED)).toBeTruthy();
    expect(reported('notification_permission_result').filter((result) => result.skipped_page)).toHaveLength(1);
  });
});

it('explains a wrong nickname, and hands an accepted one to the profile', async () => {
  const calls = answerCalls({
    [SAVE_PROFILE]: ({ nickname }) => ({ data: { userId: 42, nickname, headImg: 'a.png' } }),
  });
  await open({ step: 5 });
  const field = screen.getByLabelText('Enter your nickname');
  expect(screen.getByText('Unlock your personalized AI strategy')).toBeTruthy();
  fireEvent(field, 'submitEditing');
  expect(screen.getByText('Please enter your nickname')).toBeTruthy();
  expect(calls).toEqual([]);

  fireEvent.changeText(field, ' Maverick ');
  fireEvent(field, 'submitEditing');
  await pass(0);
  expect(record()).toMatchObject({ step: 6, nickname: 'Maverick' });
  expect(useAuthStore.getState().user).toMatchObject({ userId: '42', nickname: 'Maverick', avatar: 'a.png' });
});

it('completes after two seconds, and reports that only once it is stored', async () => {
  await open({ step: 6 });
  setItem.mockRejectedValueOnce(new Error('disk full'));
  await pass(1999);
  expect(screen.queryByText(SAVE_FAILED)).toBeNull();
  await pass(1);
  expect(reported('onboarding_complete')).toEqual([]);
  press('Try again');
  await pass(0);
  expect(record()?.completed).toBe(true);
  expect(reported('onboarding_complete')).toMatchObject([{ completed_steps: 5, duration_ms: 2000 }]);
});

it.each([
  [0, true, { total: 6, current: 1, fillRatio: 0 }],
  [5, true, { total: 6, current: 6, fillRatio: 5 / 6 }],
  [3, false, { total: 5, current: 4, fillRatio: 3 / 5 }],
  [5, false, { total: 5, current: 5, fillRatio: 4 / 5 }],
])('counts step %i, with notifications: %s', (step, includesNotification, meta) => {
  expect(onboardingProgressMeta(step, includesNotification)).toEqual(meta);
});
