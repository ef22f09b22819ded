import type { AppLocale } from '@/i18n/appLocale';
import { type OnboardingLanguage, onboardingLanguage, type QuestionStep } from '@/session/onboarding/onboardingModel';

import { en } from './copy/en';
import type { ChoiceTexts, QuestionnaireCopy } from './copy/types';
import { zhHans } from './copy/zhHans';
import { zhHant } from './copy/zhHant';
import { type StartCopy, startCopy } from './startCopy';

export type OnboardingCopy = QuestionnaireCopy & StartCopy;

export interface ChoiceVisual {
  /** A name of `DesignIcon`. */
  icon: string;
  color: string;
  /** Fill and outline of the icon's box. */
  wash: string;
  border: string;
}

export type Choice = ChoiceTexts & ChoiceVisual;

const COPY: Record<OnboardingLanguage, OnboardingCopy> = {
  en: { ...en, ...startCopy('en') },
  'zh-Hans': { ...zhHans, ...startCopy('zh-Hans') },
  'zh-Hant': { ...zhHant, ...startCopy('zh-Hant') },
};

type Visuals = readonly [ChoiceVisual, ...ChoiceVisual[]];

const PLAIN_BOX = { wash: 'rgba(0,0,0,.02)', border: 'rgba(0,0,0,.12)' };

const GENERAL_VISUALS: Visuals = [
  { icon: 'book', color: '#5B7B68', ...PLAIN_BOX },
  { icon: 'chart', color: '#9A7A46', ...PLAIN_BOX },
  { icon: 'candles', color: '#657797', ...PLAIN_BOX },
];

const VISUALS: Record<QuestionStep, Visuals> = {
  experience: GENERAL_VISUALS,
  asset_focus: [
    { icon: 'exchange', color: '#5878B8', wash: '#EDF2FC', border: '#DDE6F6' },
    { icon: 'city', color: '#B17771', wash: '#FAEFED', border: '#F0DEDA' },
    { icon: 'strategy', color: '#8970B5', wash: '#F2EEFA', border: '#E7DFF4' },
    { icon: 'globe', color: '#548F83', wash: '#EAF5F0', border: '#D9EBE3' },
    { icon: 'compass', color: '#9F8961', wash: '#F7F3E9', border: '#EBE3D3' },
  ],
  style_goal: [
    { icon: 'sprout', color: '#598B73', wash: '#EDF6EF', border: '#DCEBDF' },
    { icon: 'wave', color: '#617FB5', wash: '#EDF2FC', border: '#DDE6F6' },
    { icon: 'zap', color: '#AC8751', wash: '#FBF3E6', border: '#F0E4CE' },
  ],
  acquisition_channel: GENERAL_VISUALS,
};

/** The texts of onboarding in the language of the app. Screens that load with the start take `startCopy`. */
export const onboardingCopy = (locale: AppLocale | string): OnboardingCopy => COPY[onboardingLanguage(locale)];

/** The choices of a question in the order of its options, each with its look. */
export function choiceCopy(locale: AppLocale | string, question: QuestionStep): Choice[] {
  const visuals = VISUALS[question];
  return onboardingCopy(locale)[question].map((texts, index) => ({ ...texts, ...(visuals[index] ?? visuals[0]) }));
}
