import { firstPrompts } from '@/onboarding/firstPrompts';

import {
  clearAnswersAfterStep,
  createOnboardingProgress,
  isAnswerValid,
  isOnboardingProgress,
  type OnboardingAnswers,
  type OnboardingProgress,
  type QuestionStep,
  wireAnswer,
} from './onboardingModel';

const fresh = createOnboardingProgress();
const answered = (answers: Partial<OnboardingAnswers>): OnboardingProgress => ({
  ...fresh,
  answers: { ...fresh.answers, ...answers },
});

test.each([
  [fresh, true],
  [{ ...answered({ experience: ['pro', 'beginner'] }), more: 1 }, true],
  [{ ...fresh, notificationStatus: 'denied' }, true],
  [{ ...fresh, notificationStatus: null }, false],
  [{ ...fresh, step: 7 }, false],
  [{ ...fresh, step: 2.5 }, false],
  [{ ...fresh, version: 2 }, false],
  [answered({ asset_focus: ['crypto'] }), false],
  [{ ...fresh, answers: undefined }, false],
  [7, false],
])('case %#: a stored record counts only when all of it can be used', (record, valid) => {
  expect(isOnboardingProgress(record)).toBe(valid);
});

test.each<[QuestionStep, string[], string, string | string[] | null]>([
  ['experience', ['pro'], '', '3'],
  ['acquisition_channel', ['douyin'], '', '3'],
  ['acquisition_channel', ['other'], '', '999'],
  ['style_goal', ['swing'], '', ['2']],
  ['asset_focus', ['other', 'us_stocks'], ' FX ', ['999##FX', '1']],
  ['asset_focus', ['other', 'us_stocks'], '  ', null],
  ['asset_focus', ['us_stocks', 'us_stocks'], '', null],
  ['style_goal', ['swing', 'day_trade'], '', null],
  ['experience', [], '', null],
])('%s answered with %j "%s" goes to the service as %j', (step, chosen, other, wire) => {
  expect(isAnswerValid(step, chosen, other)).toBe(wire !== null);
  if (wire !== null) expect(wireAnswer(step, chosen, other)).toEqual(wire);
});

test('going back forgets later answers only', () => {
  const all: OnboardingProgress = {
    ...answered({ experience: ['pro'], asset_focus: ['other'], style_goal: ['swing'] }),
    otherMarket: 'FX',
    nickname: 'Ada',
    notificationStatus: 'granted',
  };
  expect(clearAnswersAfterStep(all, 1)).toMatchObject({
    answers: { experience: ['pro'], asset_focus: ['other'], style_goal: [] },
    otherMarket: 'FX',
  });
  expect(clearAnswersAfterStep(all, 0).otherMarket).toBe('');
  expect(clearAnswersAfterStep(all, 4)).toMatchObject({ nickname: '', notificationStatus: 'granted' });
  expect(clearAnswersAfterStep(all, 3).notificationStatus).toBeUndefined();
});

test.each([
  ['en', ['day_trade'], ['hk_stocks', 'us_stocks'], 'Pick HK stocks, US stocks names that fit day trades today'],
  ['en', ['long_term'], ['us_stocks'], 'Screen US stocks worth watching for the long term'],
  ['es', [], ['options'], 'Screen stocks worth watching for the long term'],
  ['zh-Hans', ['swing'], ['options', 'us_stocks'], '帮我挑选美股近期适合做波段的标的'],
  ['zh-Hant', ['long_term'], [], '篩選近期值得長期關注的股票'],
])('the second prompt in %s after %j and %j', (locale, style, markets, prompt) => {
  expect(firstPrompts(answered({ style_goal: style, asset_focus: markets }), locale)[1]).toBe(prompt);
});
