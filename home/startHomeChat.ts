import { trackHotcardAskClick, trackSkillcardPromptSend } from '@/analytics/cardTrackers';
import { veltaSensorsContext } from '@/analytics/funnelContext';
import { useAuthStore } from '@/session/authStore';

import { trackDailyCardToChat } from './daily/tracking';
import { endFirstPromptOffer } from './firstPromptOffer';

interface HomeChatStart {
  /** Opens a new chat with its first message; gives nothing when none was started. */
  startChat: (message: string) => Promise<string | undefined>;
  /** The screen's note that one of its starts is running. */
  startingRef: { current: boolean };
  /** The prompt is an option of a skill card. */
  fromSkillCard?: boolean;
}

/** The cards have noted where the prompt came from; only now is there a chat to report it with. */
function reportOrigin(conversation_id: string, fromSkillCard: boolean) {
  const ask = veltaSensorsContext.consumePendingHotCardAsk();
  if (ask) trackHotcardAskClick({ card_id: ask.cardId, tag: ask.tag, symbol: ask.symbol, conversation_id });

  const dailyChat = veltaSensorsContext.consumePendingDailyCardChat();
  if (dailyChat) trackDailyCardToChat(dailyChat);

  // After a pick the record stays: the chat reads it when it reports its first question.
  if (!fromSkillCard) veltaSensorsContext.setActiveSkillCard(null);
  const skill = veltaSensorsContext.getActiveSkillCard();
  if (skill?.optionId) {
    trackSkillcardPromptSend({ skill_name: skill.skillName, option_id: skill.optionId, conversation_id });
  }
}

/** Turns a prompt of the home screen into a new chat. Tells whether one was started; otherwise all stays as it was. */
export async function startHomeChat(
  prompt: string,
  { startChat, startingRef, fromSkillCard = false }: HomeChatStart,
): Promise<boolean> {
  // The first start may still wait for the person's consent.
  if (startingRef.current) return false;
  startingRef.current = true;
  try {
    const { userId } = useAuthStore.getState();
    const draftId = await startChat(prompt);
    if (!draftId) return false;
    if (useAuthStore.getState().userId === userId) endFirstPromptOffer('consume prompt');
    reportOrigin(draftId, fromSkillCard);
    return true;
  } finally {
    startingRef.current = false;
  }
}
