import AsyncStorage from '@react-native-async-storage/async-storage';

import { muteConsole } from '@/service/testConsole';
import { playService } from '@/service/testService';
import { useAuthStore } from '@/session/authStore';
import { useOnboardingStore } from '@/session/onboarding/onboardingStore';

import { postAuthDestination } from './postAuthDestination';

const question = (id: number, field: string) => ({ id, field, questionType: 2, available: true });
const questions = [
  { ...question(9, 'styleGoal'), available: false },
  ...['experience', 'assetFocus', 'styleGoal', 'findUs'].map((field, index) => question(index, field)),
];
const answers = [0, 1, 2, 3].map((questionId) => ({ questionId, answer: '1' }));
const progress = () => useOnboardingStore.getState().progress;

beforeEach(async () => {
  await AsyncStorage.clear();
  useOnboardingStore.setState({ userId: null, ready: false, progress: null, error: false });
  useAuthStore.setState({ userId: '42' });
  muteConsole();
});

test.each([
  ['all answered on another device', answers, '/(tabs)/home', true],
  ['one answer is blank', [...answers.slice(1), { questionId: 0, answer: ' ' }], '/onboarding', false],
  ['the service can not tell', undefined, '/onboarding', false],
])('a login without a record, %s', async (_name, stored, destination, completed) => {
  playService(({ path }) => {
    if (!stored) throw new Error('offline');
    return { code: 200, data: path.endsWith('/answers') ? stored : questions };
  });
  expect(await postAuthDestination('login')).toBe(destination);
  expect(progress()).toMatchObject({ step: 0, completed });
});

test('a registration keeps the questionnaire that it has begun', async () => {
  expect(await postAuthDestination('register')).toBe('/onboarding');
  const begun = progress();
  expect(await postAuthDestination('register')).toBe('/onboarding');
  expect(progress()).toBe(begun);
  useAuthStore.setState({ userId: null });
  expect(await postAuthDestination('login')).toBe('/(auth)');
});
