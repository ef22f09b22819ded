import { OPTION_VALUES, QUESTION_STEPS } from '@/session/onboarding/onboardingModel';

import { choiceCopy, onboardingCopy } from './onboardingCopy';

it.each([
  ['zh-Hans', '重试', '新手入门'],
  ['zh-Hant', '重試', '新手入門'],
  ['ko', 'Try again', 'Beginner'],
])('has one choice for each option in %s', (locale, retry, beginner) => {
  expect(onboardingCopy(locale).retry).toBe(retry);
  expect(choiceCopy(locale, 'experience')[0]).toMatchObject({ title: beginner, icon: 'book' });
  for (const question of QUESTION_STEPS) {
    expect(choiceCopy(locale, question).filter(({ icon }) => icon)).toHaveLength(OPTION_VALUES[question].length);
  }
});
