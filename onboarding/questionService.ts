import { ConfigurationQuestionApi } from '@/service/api/ConfigurationQuestionApi';
import type { ConfigurationQuestionAnswer } from '@/service/api/questionAnswers';
import { getAppEnv } from '@/service/appEnv';
import { createApiRequest } from '@/service/request';
import type { ApiEnvelope } from '@/service/requestTypes';
import { recordsOf, replyCode } from '@/service/utils/unknownValues';
import {
  isAnswerValid,
  ONBOARDING_QUESTION_TYPE,
  QUESTION_FIELDS,
  QUESTION_STEPS,
  type QuestionStep,
  wireAnswer,
} from '@/session/onboarding/onboardingModel';

export interface ConfigurationQuestion {
  id: number | string;
  questionType: number;
  field: string;
  /** Where the service does not say, the onboarding leaves the question out and the waitlist keeps it. */
  available?: boolean;
  /** JSON text that tells how to show the question. */
  uiSchema?: string;
}

export interface StoredAnswer extends ConfigurationQuestionAnswer {
  answer: string;
}

let questionApi: ConfigurationQuestionApi | undefined;

export const getConfigurationQuestionApi = () =>
  (questionApi ??= new ConfigurationQuestionApi(getAppEnv(), createApiRequest(), true));

const isId = (value: unknown) => typeof value === 'number' || typeof value === 'string';
const succeeded = (reply: ApiEnvelope) => replyCode(reply.code) === 200;
const bringsList = (reply: ApiEnvelope) => succeeded(reply) && Array.isArray(reply.data);

/** The questions in a reply's data. Anything but a list holds none, and a row without an id is dropped. */
export const readQuestions = (data: unknown): ConfigurationQuestion[] =>
  recordsOf(data).flatMap((row) =>
    isId(row.id)
      ? {
          ...row,
          id: row.id,
          questionType: typeof row.questionType === 'number' ? row.questionType : Number.NaN,
          field: typeof row.field === 'string' ? row.field : '',
          available: typeof row.available === 'boolean' ? row.available : undefined,
          uiSchema: typeof row.uiSchema === 'string' ? row.uiSchema : undefined,
        }
      : [],
  );

/** The answers in a reply's data, read as the questions are. */
export const readAnswers = (data: unknown): StoredAnswer[] =>
  recordsOf(data).flatMap((row) =>
    isId(row.questionId) ? { ...row, questionId: row.questionId, answer: String(row.answer ?? '') } : [],
  );

export const readMyAnswers = async (userId: string) =>
  readAnswers((await getConfigurationQuestionApi().getMyAnswers(userId)).data);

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

/**
 * Whether the question service holds an answer of this user to every onboarding question. Undefined when its reply
 * doesn't tell; rejects when it can't be asked.
 */
export async function readOnboardingOnServer(userId: string): Promise<boolean | undefined> {
  if (!Number.isFinite(Number(userId))) return false;
  const api = getConfigurationQuestionApi();
  const [questionsReply, answersReply] = await Promise.all([
    api.getQuestionsByType(ONBOARDING_QUESTION_TYPE),
    api.getMyAnswers(userId),
  ]);
  if (!bringsList(questionsReply) || !bringsList(answersReply)) return undefined;
  const questions = readQuestions(questionsReply.data);
  const answered = new Set(
    readAnswers(answersReply.data)
      .filter(({ answer }) => answer.trim() !== '')
      .map(({ questionId }) => questionId),
  );
  try {
    return QUESTION_STEPS.every((step) => answered.has(resolveQuestion(questions, step).id));
  } catch {
    return undefined;
  }
}

export const hasCompletedOnboardingOnServer = async (userId: string) => (await readOnboardingOnServer(userId)) === true;

/** Gives back the reply whatever its code: the caller judges it. */
export const submitConfigurationQuestionAnswers = (
  userId: number | string,
  answers: readonly ConfigurationQuestionAnswer[],
) => getConfigurationQuestionApi().submitAnswers(userId, answers);

export const submitVeltaProAnswers = submitConfigurationQuestionAnswers;

/** Resolves once the service has stored the answer to this step's question. */
export async function submitOnboardingAnswer(
  userId: string,
  step: QuestionStep,
  chosen: readonly string[],
  otherText = '',
): Promise<void> {
  if (!isAnswerValid(step, chosen, otherText)) throw new Error('Invalid onboarding answer');
  const questions = await getConfigurationQuestionApi().getQuestionsByType(ONBOARDING_QUESTION_TYPE);
  if (!bringsList(questions)) throw new Error('Cannot load onboarding questions');
  const { id } = resolveQuestion(readQuestions(questions.data), step);
  const answer = { questionId: id, answer: wireAnswer(step, chosen, otherText) };
  // The id travels as text in a header; as a number, one above 2^53 would name another user.
  if (!succeeded(await submitConfigurationQuestionAnswers(userId, [answer]))) {
    throw new Error('Cannot save onboarding answer');
  }
}
