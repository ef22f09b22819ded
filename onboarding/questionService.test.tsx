import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { SWRConfig } from 'swr';

import { muteConsole } from '@/service/testConsole';
import { answerCalls } from '@/service/testService';
import { useAuthStore } from '@/session/authStore';

import { hasCompletedOnboardingOnServer, submitOnboardingAnswer } from './questionService';
import { ANSWERS, ONBOARDING_QUESTIONS, QUESTIONS, STORE_ANSWER } from './testQuestions';
import { useVeltaProWaitlistStatus } from './useVeltaProWaitlistStatus';

beforeEach(() => muteConsole());

const secondStyle = { id: 9, questionType: 2, field: 'styleGoal', available: true };

describe('storing an answer', () => {
  it('sends it to the one available question of the set', async () => {
    const store = jest.fn(() => ({ code: '200' as never }));
    const ignored = [null, { ...secondStyle, available: false }, { ...secondStyle, questionType: 1 }];
    answerCalls({ [QUESTIONS]: { data: [...ignored, ...ONBOARDING_QUESTIONS] }, [STORE_ANSWER]: store });
    await submitOnboardingAnswer('42', 'style_goal', ['swing'], '');
    expect(store).toHaveBeenCalledWith([{ questionId: 3, answer: '["2"]' }]);
  });

  it.each([
    ['Invalid onboarding answer', [], {}, 0],
    ['Cannot load onboarding questions', ['swing'], { [QUESTIONS]: { data: {} } }, 1],
    [
      'Invalid onboarding configuration: styleGoal',
      ['swing'],
      { [QUESTIONS]: { data: [...ONBOARDING_QUESTIONS, secondStyle] } },
      1,
    ],
    ['Cannot save onboarding answer', ['swing'], { [STORE_ANSWER]: { code: 500 } }, 2],
  ])('fails with "%s"', async (message, chosen, replies, requests) => {
    const calls = answerCalls({ [QUESTIONS]: { data: ONBOARDING_QUESTIONS }, ...replies });
    await expect(submitOnboardingAnswer('42', 'style_goal', chosen, '')).rejects.toThrow(message);
    expect(calls).toHaveLength(requests);
  });
});

it.each([
  [{ questionId: 4, answer: '5' }, true],
  [{ questionId: 4, answer: '  ' }, false],
  [{ questionId: '4', answer: '5' }, false],
  [null, false],
])('with %j as the last answer, onboarding is complete on the service: %s', async (last, complete) => {
  const answers = [...[1, 2, 3].map((questionId) => ({ questionId, answer: '1' })), last];
  answerCalls({ [QUESTIONS]: { data: ONBOARDING_QUESTIONS }, [ANSWERS]: { data: answers } });
  expect(await hasCompletedOnboardingOnServer('42')).toBe(complete);
});

describe('the status of the waitlist', () => {
  const proQuestions = { data: [{ id: 100, questionType: 1, field: 'email', available: true }] };
  const wrapper = ({ children }: { children: ReactNode }) => (
    <SWRConfig value={{ provider: () => new Map(), dedupingInterval: 0 }}>{children}</SWRConfig>
  );

  async function loadStatus(userId: string | null) {
    useAuthStore.setState({ userId });
    const { result } = renderHook(useVeltaProWaitlistStatus, { wrapper });
    await waitFor(() => expect(result.current.isLoading).toBe(false));
    return result;
  }

  it('counts answers to the Pro questions only', async () => {
    const answers = [{ questionId: 1, answer: '3' }];
    answerCalls({ [QUESTIONS]: proQuestions, [ANSWERS]: () => ({ data: answers }) });
    const status = await loadStatus('42');
    expect(status.current.hasJoined).toBe(false);
    answers.push({ questionId: 100, answer: 'ann@example.com' });
    await act(status.current.reload);
    expect(status.current).toMatchObject({ hasJoined: true, answers: [{ questionId: 100 }] });
  });

  it('asks for no answers without a user, and reads the data of an error as no questions', async () => {
    const calls = answerCalls({ [QUESTIONS]: { code: 500, data: { reason: 'away' } } });
    expect((await loadStatus(null)).current).toMatchObject({ questions: [], hasJoined: false });
    expect(calls).toEqual([QUESTIONS]);
  });
});
