import { useCallback, useMemo } from 'react';
import useSWR from 'swr';

import { ConfigurationQuestionType } from '@/service/api/enums';
import { useAuthStore } from '@/session/authStore';

import {
  type ConfigurationQuestion,
  getConfigurationQuestionApi,
  readAnswers,
  readQuestions,
  type StoredAnswer,
} from './questionService';

const NO_QUESTIONS: ConfigurationQuestion[] = [];
const NO_ANSWERS: StoredAnswer[] = [];
const OPTIONS = { revalidateOnFocus: false };

const orShared = <T>(list: T[], empty: T[]) => (list.length > 0 ? list : empty);

/** The questions of the Pro waitlist, and whether the signed-in person has answered any of them. */
export function useVeltaProWaitlistStatus() {
  const userId = useAuthStore((state) => state.userId) ?? '';
  const {
    data: questionData,
    error: questionsError,
    isLoading: questionsLoading,
    mutate: reloadQuestions,
  } = useSWR<unknown, unknown>(
    ['configurationQuestionApi.getQuestionsByType', ConfigurationQuestionType.VELTA_PRO],
    async () => (await getConfigurationQuestionApi().getQuestionsByType(ConfigurationQuestionType.VELTA_PRO)).data,
    OPTIONS,
  );
  const {
    data: answerData,
    error: answersError,
    isLoading: answersLoading,
    mutate: reloadAnswers,
  } = useSWR<unknown, unknown>(
    userId && Number.isFinite(Number(userId)) ? ['configurationQuestionApi.getMyAnswers', Number(userId)] : null,
    async () => (await getConfigurationQuestionApi().getMyAnswers(userId)).data,
    OPTIONS,
  );

  const questions = useMemo(() => orShared(readQuestions(questionData), NO_QUESTIONS), [questionData]);
  const answers = useMemo(() => {
    const ids = new Set(questions.map(({ id }) => id));
    const toProQuestions = readAnswers(answerData).filter(({ questionId }) => ids.has(questionId));
    return orShared(toProQuestions, NO_ANSWERS);
  }, [questions, answerData]);
  const reload = useCallback(async () => {
    await Promise.all([reloadQuestions(), reloadAnswers()]);
  }, [reloadQuestions, reloadAnswers]);

  const askForQuestions = useCallback(async () => readQuestions(await reloadQuestions()), [reloadQuestions]);

  return {
    questions,
    /** Again, and gives what came. */
    askForQuestions,
    answers,
    hasJoined: answers.length > 0,
    isLoading: questionsLoading || answersLoading,
    error: questionsError ?? answersError,
    reload,
  };
}
