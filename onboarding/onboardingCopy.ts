import type { AppLocale } from '@/i18n/appLocale';
import { type OnboardingLanguage, onboardingLanguage } from '@/session/onboarding/onboardingModel';

export interface OnboardingCopy {
  continue: string;
  retry: string;
}

const COPY: Record<OnboardingLanguage, OnboardingCopy> = {
  en: { continue: 'Continue', retry: 'Try again' },
  'zh-Hans': { continue: '继续', retry: '重试' },
  'zh-Hant': { continue: '繼續', retry: '重試' },
};

/** The texts of onboarding in the language of the app. */
export const onboardingCopy = (locale: AppLocale | string): OnboardingCopy => COPY[onboardingLanguage(locale)];
