import type { AppLocale } from '@/i18n/appLocale';
import { type OnboardingLanguage, onboardingLanguage } from '@/session/onboarding/onboardingModel';

export type StartCopy = Record<'retry' | 'prompt' | 'later', string>;

const COPY: Record<OnboardingLanguage, StartCopy> = {
  en: { retry: 'Try again', prompt: 'What would you like to explore first?', later: 'Later' },
  'zh-Hans': { retry: '重试', prompt: '想先聊点什么？', later: '稍后' },
  'zh-Hant': { retry: '重試', prompt: '想先聊點什麼？', later: '稍後' },
};

/** The few texts of `onboardingCopy` that the guard and home show; the rest loads with the questionnaire. */
export const startCopy = (locale: AppLocale | string): StartCopy => COPY[onboardingLanguage(locale)];
