import { ConfigurationQuestionApi } from '@/service/api/ConfigurationQuestionApi';
import { getAppEnv } from '@/service/appEnv';
import { createApiRequest } from '@/service/request';
import {
  ONBOARDING_QUESTION_TYPE,
  QUESTION_FIELDS,
  QUESTION_STEPS,
  type QuestionStep,
} from '@/session/onboarding/onboardingModel';

export interface ConfigurationQuestion {
  id: number | string;
  questionType: number;
  field: string;
  available: boolean;
  /** JSON text that tells how to show the question. */
  uiSchema?: string;
}

let questionApi: ConfigurationQuestionApi | undefined;

export const getConfigurationQuestionApi = () =>
  (questionApi ??= new ConfigurationQuestionApi(getAppEnv(), createApiRequest(), true));

/** The one question of the set that belongs to a step. Throws when there is none, or more than one. */
export function resolveQuestion(
  questions: readonly ConfigurationQuestion[],
  step: QuestionStep,
): ConfigurationQuestion {
  const field = QUESTION_FIELDS[step];
  const [question, ...others] = questions.filter(
    (candidate) =>
      candidate.available && candidate.questionType === ONBOARDING_QUESTION_TYPE && candidate.field === field,
  );
  if (!question || others.length > 0) throw new Error(`Invalid onboarding configuration: ${field}`);
  return question;
}

interface StoredAnswer {
  questionId?: number | string;
  answer?: unknown;
}

/** Whether the question service holds an answer of this user to every onboarding question. Rejects when it can't be asked. */
export async function hasCompletedOnboardingOnServer(userId: string): Promise<boolean> {
  if (!Number.isFinite(Number(userId))) return false;
  const api = getConfigurationQuestionApi();
  const [questions, answers] = await Promise.all([
    api.getQuestionsByType(ONBOARDING_QUESTION_TYPE),
    api.getMyAnswers(userId),
  ]);
  if (questions.code !== 200 || answers.code !== 200) return false;
  if (!Array.isArray(questions.data) || !Array.isArray(answers.data)) return false;
  const answered = new Set(
    (answers.data as StoredAnswer[])
      .filter(({ answer }) => String(answer ?? '').trim() !== '')
      .map(({ questionId }) => questionId),
  );
  try {
    return QUESTION_STEPS.every((step) =>
      answered.has(resolveQuestion(questions.data as ConfigurationQuestion[], step).id),
    );
  } catch {
    return false;
  }
}
