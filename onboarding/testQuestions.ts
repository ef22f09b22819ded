import { QUESTION_FIELDS } from '@/session/onboarding/onboardingModel';

export const QUESTIONS = 'GET /configuration/api/question';
export const ANSWERS = 'GET /configuration/api/question/answers';
export const STORE_ANSWER = 'POST /configuration/api/question/answers';

/** For tests: the four questions as the service lists them, with the ids 1 to 4. */
export const ONBOARDING_QUESTIONS = Object.values(QUESTION_FIELDS).map((field, index) => ({
  id: index + 1,
  questionType: 2,
  field,
  available: true,
}));
