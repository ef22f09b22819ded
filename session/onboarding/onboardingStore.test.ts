import AsyncStorage from '@react-native-async-storage/async-storage';

import { createOnboardingProgress } from './onboardingModel';
import {
  beginOnboarding,
  loadOnboarding,
  markOnboardingCompletedFromServer,
  removeOnboarding,
  saveOnboarding,
  useOnboardingStore,
} from './onboardingStore';

const key = (userId: string) => `velta:onboarding:v1:production:${userId}`;
const state = () => useOnboardingStore.getState();
const step = () => state().progress?.step;
const put = (userId: string, value: unknown) => AsyncStorage.setItem(key(userId), JSON.stringify(value));
const stored = async (userId: string): Promise<unknown> => JSON.parse((await AsyncStorage.getItem(key(userId)))!);
const storage = jest.mocked(AsyncStorage);

beforeEach(async () => {
  await AsyncStorage.clear();
  useOnboardingStore.setState({ userId: null, ready: false, progress: null, error: false });
});

test('callers share one read, and a late one of another user is dropped', async () => {
  await put('1', { ...createOnboardingProgress(), step: 3 });
  await Promise.all([loadOnboarding('1'), loadOnboarding('1')]);
  expect(storage.getItem).toHaveBeenCalledTimes(1);
  expect(step()).toBe(3);
  const late = loadOnboarding('2');
  await Promise.all([loadOnboarding('3'), late]);
  expect(state()).toMatchObject({ userId: '3', ready: true, progress: null, error: false });
});

test('an unreadable record is given up when a retry reads the same text', async () => {
  await put('1', { version: 2 });
  await loadOnboarding('1');
  expect(state()).toMatchObject({ ready: false, error: true });
  storage.getItem.mockRejectedValueOnce(new Error('busy'));
  await loadOnboarding('1');
  expect(state()).toMatchObject({ ready: false, error: true });
  await loadOnboarding('1');
  expect(state()).toMatchObject({ ready: true, error: false, progress: null });
  expect(await AsyncStorage.getItem(key('1'))).toBeNull();
});

test('a failed save goes back, unless a later one builds on it', async () => {
  await beginOnboarding('1');
  storage.setItem.mockRejectedValueOnce(new Error('full'));
  const alone = saveOnboarding('1', { step: 1 });
  expect(step()).toBe(1);
  await expect(alone).rejects.toThrow('full');
  expect(step()).toBe(0);

  storage.setItem.mockRejectedValueOnce(new Error('full'));
  const first = saveOnboarding('1', { step: 2 });
  const second = saveOnboarding('1', { nickname: 'Ada' });
  await expect(first).rejects.toThrow('full');
  await second;
  expect(state().progress).toMatchObject({ step: 2, nickname: 'Ada' });
  expect(await stored('1')).toMatchObject({ step: 2, nickname: 'Ada' });
});

test('nobody counts as finished before that is stored', async () => {
  await beginOnboarding('1');
  storage.setItem.mockRejectedValueOnce(new Error('full'));
  await expect(saveOnboarding('1', { completed: true })).rejects.toThrow('full');
  const saving = saveOnboarding('1', { completed: true });
  expect(state().progress?.completed).toBe(false);
  await saving;
  expect(state().progress?.completed).toBe(true);
  await expect(saveOnboarding('2', { step: 1 })).rejects.toThrow('Onboarding account changed');
  expect(await AsyncStorage.getItem(key('2'))).toBeNull();
});

test('answers on the service finish the questionnaire here', async () => {
  await markOnboardingCompletedFromServer('1');
  expect(await stored('1')).toMatchObject({ step: 0, completed: true, promptConsumed: true });
});

test("a deleted account's record goes, and no open screen brings it back", async () => {
  await put('2', createOnboardingProgress());
  await beginOnboarding('1');
  const earlier = saveOnboarding('1', { step: 1 });
  const removal = removeOnboarding('1');
  await expect(saveOnboarding('1', { promptConsumed: true })).rejects.toThrow('Onboarding account changed');
  await Promise.all([earlier, removal]);
  expect(await AsyncStorage.getAllKeys()).toEqual([key('2')]);
  // Not pending: the guard would send the person, who is still signing out, to a spinner.
  expect(state()).toMatchObject({ ready: true, progress: null });
});
