import { readMyAnswers, submitVeltaProAnswers } from '@/onboarding/questionService';
import { hasFailureCode } from '@/service/apiErrors';
import { orFind } from '@/service/utils/orFind';
import { isRecord } from '@/service/utils/unknownValues';
import { isSignedInUser } from '@/session/authStore';

import { registerActivity } from './activity';
import { buildVeltaProAnswers, type VeltaProFormField, type VeltaProWaitlistForm } from './answers';
import type { CmsActivityRegistration } from './content-client';
import { getVeltaProSystemContext, VELTA_PRO_ACTIVITY_CODE } from './fields';
import type { VeltaProResolvedQuestions } from './questions';

type FailReason = 'questions_not_ready' | 'invalid_user' | 'register_failed' | 'empty_answers' | 'submit_failed';

export type VeltaProSubmitResult =
  | { status: 'ok'; answerCount: number; queuePosition?: number }
  | { status: 'invalid'; firstField: VeltaProFormField }
  | { status: 'error'; reason: FailReason; queuePosition?: number };

interface Application {
  userId: string;
  region: string;
  locale: string;
  form: VeltaProWaitlistForm;
  questions: VeltaProResolvedQuestions;
}

export const asQueuePosition = (value: unknown) =>
  typeof value === 'number' && Number.isFinite(value) && value > 0 ? value : undefined;

/** As a number, an id above 2^53 would name another user. */
const numericId = (userId: string) => (Number.isSafeInteger(Number(userId)) ? Number(userId) : userId);

type Answers = ReturnType<typeof buildVeltaProAnswers>;

/** Whoever has an answer to any of these questions is on the list. */
async function findAnswers(userId: string, answers: Answers) {
  if (!isSignedInUser(userId)) return undefined;
  const ids = new Set(answers.map(({ questionId }) => questionId));
  return (await readMyAnswers(userId)).find(({ questionId }) => ids.has(questionId));
}

/** Never rejects. */
async function areAnswersTaken(userId: string, answers: Answers) {
  try {
    // A refusal also comes inside a reply with status 200.
    const submitted = submitVeltaProAnswers(numericId(userId), answers);
    return !hasFailureCode(await orFind<unknown>(submitted, () => findAnswers(userId, answers)));
  } catch {
    return false;
  }
}

async function storeAnswers(
  { userId, region, locale, form, questions }: Application,
  { queueNo }: CmsActivityRegistration,
): Promise<VeltaProSubmitResult> {
  const queuePosition = asQueuePosition(queueNo);
  const waitlistPosition = queueNo === undefined || queueNo === null ? undefined : String(queueNo);
  const answers = buildVeltaProAnswers(questions, form, getVeltaProSystemContext({ region, locale, waitlistPosition }));
  if (answers.length === 0) return { status: 'error', reason: 'empty_answers', queuePosition };

  return (await areAnswersTaken(userId, answers))
    ? { status: 'ok', answerCount: answers.length, queuePosition }
    : { status: 'error', reason: 'submit_failed', queuePosition };
}

/** The registration comes first, since its number is one of the answers. Never rejects. */
export async function sendApplication(application: Application): Promise<VeltaProSubmitResult> {
  let registration: unknown;
  try {
    registration = await registerActivity(VELTA_PRO_ACTIVITY_CODE, application.userId);
  } catch {
    return { status: 'error', reason: 'register_failed' };
  }
  // The answers would be sent with the session of whoever has signed in meanwhile.
  if (!isSignedInUser(application.userId)) return { status: 'error', reason: 'invalid_user' };
  if (!isRecord(registration)) return { status: 'error', reason: 'submit_failed' };
  return storeAnswers(application, registration);
}
