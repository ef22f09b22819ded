import { useEffect, useLayoutEffect, useState } from 'react';
import { useStore } from 'zustand';

import { useLocaleStore } from '@/i18n/localeStore';
import { onBackPress } from '@/platform/backButton';
import {
  COMPLETION_STEP,
  isAnswerValid,
  NOTIFICATION_STEP,
  type OnboardingProgress,
  QUESTION_STEPS,
} from '@/session/onboarding/onboardingModel';
import { validateName } from '@/settings/nickname';

import { useReducedMotionSetting } from './motion';
import { onboardingCopy } from './onboardingCopy';
import { OnboardingFlow } from './OnboardingFlow';
import { useStepMotion } from './useStepMotion';

const COMPLETION_SHOWS_MS = 2000;
const NOTHING_SELECTED: string[] = [];

/** What the onboarding screen shows and can do. One controller serves one user. */
export function useOnboardingController(userId: string, progress: OnboardingProgress) {
  const { step } = progress;
  const locale = useLocaleStore((state) => state.locale);
  const reducedMotion = useReducedMotionSetting();
  const motion = useStepMotion(step, reducedMotion);
  const [flow] = useState(() => new OnboardingFlow(userId, progress, motion));
  const { busy, error, includesNotification = true } = useStore(flow.state);

  useLayoutEffect(() => flow.follow(progress), [flow, progress]);
  useEffect(() => flow.open(), [flow]);
  useEffect(() => flow.stepShown(step), [flow, step]);

  useEffect(
    () =>
      onBackPress(() => {
        flow.back();
        return true;
      }),
    [flow],
  );

  useEffect(() => {
    if (step === NOTIFICATION_STEP && !busy && !error) return flow.promptSoon();
  }, [flow, step, busy, error]);

  useEffect(() => {
    if (step !== COMPLETION_STEP) return;
    const timer = setTimeout(flow.complete, COMPLETION_SHOWS_MS);
    return () => clearTimeout(timer);
  }, [flow, step]);

  const question = QUESTION_STEPS[step];
  const selected = question ? progress.answers[question] : NOTHING_SELECTED;
  const { patch, back, select, submit, notify, finishName, skipName, complete } = flow;

  return {
    locale,
    copy: onboardingCopy(locale),
    busy,
    error,
    reducedMotion,
    includesNotification,
    step,
    question,
    selected,
    valid: !question || isAnswerValid(question, selected, progress.otherMarket),
    nicknameValid: validateName(progress.nickname).ok,
    fadeRef: motion.fade,
    slideRef: motion.slide,
    patch,
    back,
    select,
    submit,
    notify,
    finishName,
    skipName,
    complete,
  };
}

export type OnboardingController = ReturnType<typeof useOnboardingController>;
