import { veltaSensorsContext } from '@/analytics/funnelContext';
import { recordReports } from '@/analytics/testClient';
import { useAuthStore } from '@/session/authStore';
import { createOnboardingProgress } from '@/session/onboarding/onboardingModel';
import { useOnboardingStore } from '@/session/onboarding/onboardingStore';

import { startHomeChat } from './startHomeChat';

const startsAtOnce = { startChat: async () => 'draft-1', startingRef: { current: false } };

function signInNewUser(userId: string) {
  useAuthStore.setState({ userId });
  useOnboardingStore.setState({ userId, progress: { ...createOnboardingProgress(), completed: true } });
}

test('one start runs at a time', async () => {
  let answer: (draftId?: string) => void = () => {};
  const start = {
    ...startsAtOnce,
    startChat: () => new Promise<string | undefined>((resolve) => (answer = resolve)),
  };

  const refused = startHomeChat('How is gold?', start);
  expect(await startHomeChat('Another', start)).toBe(false);
  answer();
  expect(await refused).toBe(false);

  const started = startHomeChat('How is gold?', start);
  answer('draft-1');
  expect(await started).toBe(true);
});

test('a start ends the first prompts of the person who began it, and of nobody else', async () => {
  const consumed = () => useOnboardingStore.getState().progress?.promptConsumed;
  signInNewUser('42');
  const interrupted = startHomeChat('Gold?', startsAtOnce);
  signInNewUser('43');
  await interrupted;
  expect(consumed()).toBe(false);

  await startHomeChat('Gold?', startsAtOnce);
  expect(consumed()).toBe(true);
});

test('where a prompt came from waits for a chat, and is reported once', async () => {
  const { events } = recordReports();
  veltaSensorsContext.setPendingHotCardAsk({ cardId: 'f1', tag: 'Tech', symbol: 'NVDA' });
  veltaSensorsContext.setPendingDailyCardChat({ tag: 'daily_report_card', entrySource: 'why' });
  veltaSensorsContext.setActiveSkillCard({ skillName: 'dca', cardPosition: 0, optionId: 'o1' });
  await startHomeChat('Gold?', { ...startsAtOnce, startChat: async () => undefined });
  expect(events).toEqual([]);

  await startHomeChat('Gold?', { ...startsAtOnce, fromSkillCard: true });
  expect(veltaSensorsContext.getActiveSkillCard()).not.toBeNull();
  await startHomeChat('Oil?', startsAtOnce);
  expect(veltaSensorsContext.getActiveSkillCard()).toBeNull();
  expect(events).toMatchObject([
    ['velta_hotcard_ask_click', { card_id: 'f1', symbol: 'NVDA', conversation_id: 'draft-1' }],
    ['morning_card_to_chat', { entry_source: 'why' }],
    ['velta_skillcard_prompt_send', { skill_name: 'dca', option_id: 'o1', conversation_id: 'draft-1' }],
  ]);
});
