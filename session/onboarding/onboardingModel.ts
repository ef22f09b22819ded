import type { AppLocale } from '@/i18n/appLocale';
import { isRecord } from '@/service/utils/unknownValues';

/** The questions in the order of their steps. Then come notifications (4), nickname (5) and completion (6). */
export const QUESTION_STEPS = ['experience', 'asset_focus', 'style_goal', 'acquisition_channel'] as const;
export type QuestionStep = (typeof QUESTION_STEPS)[number];

/** The question set of the question service that holds these questions. */
export const ONBOARDING_QUESTION_TYPE = 2;

/** The question service knows an option by its place in the list, counted from 1; "other" has a form of its own. */
export const OPTION_VALUES: Record<QuestionStep, readonly string[]> = {
  experience: ['beginner', 'intermediate', 'pro'],
  asset_focus: ['us_stocks', 'hk_stocks', 'options', 'etf_macro', 'other'],
  style_goal: ['long_term', 'swing', 'day_trade'],
  acquisition_channel: ['xiaohongshu', 'referral', 'douyin', 'x', 'youtube', 'tiktok', 'google', 'other'],
};

/** What the question service calls the questions. */
export const QUESTION_FIELDS: Record<QuestionStep, string> = {
  experience: 'experience',
  asset_focus: 'assetFocus',
  style_goal: 'styleGoal',
  acquisition_channel: 'findUs',
};

export type OnboardingAnswers = Record<QuestionStep, string[]>;
export type OnboardingWireAnswer = string | string[];

export interface OnboardingProgress {
  version: 1;
  step: number;
  answers: OnboardingAnswers;
  /** What the person typed for the market "other". */
  otherMarket: string;
  nickname: string;
  startedAt: number;
  completed: boolean;
  /** The suggested first prompts on home are done with. */
  promptConsumed: boolean;
  notificationStatus?: 'granted' | 'denied';
}

export const LAST_QUESTION_STEP = 3;
export const NOTIFICATION_STEP = 4;
export const NICKNAME_STEP = 5;
export const COMPLETION_STEP = 6;

export const createOnboardingProgress = (): OnboardingProgress => ({
  version: 1,
  step: 0,
  answers: { experience: [], asset_focus: [], style_goal: [], acquisition_channel: [] },
  otherMarket: '',
  nickname: '',
  startedAt: Date.now(),
  completed: false,
  promptConsumed: false,
});

/** Checks a record read from the device. */
export function isOnboardingProgress(value: unknown): value is OnboardingProgress {
  if (!isRecord(value)) return false;
  const record = value as Partial<Record<keyof OnboardingProgress, unknown>>;
  const answers = record.answers as Partial<Record<QuestionStep, unknown>> | null | undefined;
  return (
    record.version === 1 &&
    Number.isInteger(record.step) &&
    Number(record.step) >= 0 &&
    Number(record.step) <= COMPLETION_STEP &&
    Number.isFinite(record.startedAt) &&
    typeof record.completed === 'boolean' &&
    typeof record.promptConsumed === 'boolean' &&
    typeof record.nickname === 'string' &&
    typeof record.otherMarket === 'string' &&
    [undefined, 'granted', 'denied'].includes(record.notificationStatus as string | undefined) &&
    QUESTION_STEPS.every((step) => {
      const chosen = answers?.[step];
      return Array.isArray(chosen) && chosen.every((option) => OPTION_VALUES[step].includes(option as string));
    })
  );
}

export function isAnswerValid(step: QuestionStep, chosen: readonly string[], otherText: string): boolean {
  if (chosen.length === 0 || (chosen.length > 1 && step !== 'asset_focus')) return false;
  if (new Set(chosen).size !== chosen.length) return false;
  if (!chosen.every((option) => OPTION_VALUES[step].includes(option))) return false;
  return step !== 'asset_focus' || !chosen.includes('other') || otherText.trim() !== '';
}

/** The answer as the question service takes it. */
export function wireAnswer(step: QuestionStep, chosen: readonly string[], otherText = ''): OnboardingWireAnswer {
  const texts = chosen.map((option) => {
    if (option !== 'other') return String(OPTION_VALUES[step].indexOf(option) + 1);
    return step === 'asset_focus' ? `999##${otherText.trim()}` : '999';
  });
  return step === 'asset_focus' || step === 'style_goal' ? texts : (texts[0] ?? '');
}

type OnboardingStepBack = Pick<OnboardingProgress, 'answers' | 'otherMarket' | 'nickname'> & {
  notificationStatus: OnboardingProgress['notificationStatus'];
};

/** Going back to a step forgets what was answered after it. */
export function clearAnswersAfterStep(progress: OnboardingProgress, target: number): OnboardingStepBack {
  const answers = { ...progress.answers };
  QUESTION_STEPS.forEach((step, number) => {
    if (number > target) answers[step] = [];
  });
  return {
    answers,
    otherMarket: target === 0 ? '' : progress.otherMarket,
    nickname: target < NICKNAME_STEP ? '' : progress.nickname,
    notificationStatus: target < NOTIFICATION_STEP ? undefined : progress.notificationStatus,
  };
}

export type OnboardingLanguage = 'en' | 'zh-Hans' | 'zh-Hant';

/** Onboarding speaks three languages, whatever the app's own list holds. */
export function onboardingLanguage(locale: AppLocale | string): OnboardingLanguage {
  if (locale === 'zh-Hant') return 'zh-Hant';
  return locale.startsWith('zh') ? 'zh-Hans' : 'en';
}
