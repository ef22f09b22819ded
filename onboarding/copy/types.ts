import type { QuestionStep } from '@/session/onboarding/onboardingModel';

export interface ChoiceTexts {
  title: string;
  description: string;
  /** What the assistant says once the choice is picked. */
  feedback: string;
}

/** Each question's choices stand in the order of its `OPTION_VALUES`; titles and intros in the order of the steps. */
export interface QuestionnaireCopy extends Record<QuestionStep, readonly ChoiceTexts[]> {
  titles: readonly [string, string, string, string];
  intros: readonly [string, string, string, string];
  continue: string;
  error: string;
  back: string;
  multi: string;
  other: string;
  otherPlaceholder: string;
  multiFeedback: string;
  notificationPreview: string;
  taskComplete: string;
  marketBrief: string;
  notifyTitle: string;
  notifySubtitle: string;
  notifyDescription: string;
  nicknameTitle: string;
  nicknameLabel: string;
  nicknameHint: string;
  nicknamePlaceholder: string;
  nicknameButton: string;
  skipNickname: string;
  glad: string;
  welcome: string;
  complete: string;
}
