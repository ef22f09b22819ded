import { likeOrDislike } from '@/chat/engine/chatService';
import { chatSessionRegistry } from '@/chat/engine/sessionRegistry';
import type { LikeOrDislikeType } from '@/service/api/enums';

// Loaded at first use: rating an answer also works in plain Node.
const clipboard = () => require('expo-clipboard') as typeof import('expo-clipboard');

const ratingsUnderWay = new Set<string>();

/** True for the second half of a double tap. */
export const isBeingRated = (blockId: string, feedback: `${LikeOrDislikeType}`) =>
  ratingsUnderWay.has(`${blockId} ${feedback}`);

/** Rates an answer. The thumb changes once the service has taken the rating; a failure is only logged. */
export async function submitChatFeedback(chatId: string, blockId: string, feedback: `${LikeOrDislikeType}`) {
  if (!chatId || isBeingRated(blockId, feedback)) return;
  ratingsUnderWay.add(`${blockId} ${feedback}`);
  try {
    const reply = await likeOrDislike(chatId, blockId, feedback);
    if (reply.code !== 200) throw new Error(reply.message || 'the rating was refused');
    const session = chatSessionRegistry.get(chatId);
    // The visible messages may lack the end of an answer that is still being revealed.
    const messages = session?.getCachedMessages() ?? [];
    if (!messages.some((block) => block.blockId === blockId)) return;
    session?.setMessages(messages.map((block) => (block.blockId === blockId ? { ...block, feedback } : block)));
  } catch (error) {
    console.warn('[chat] feedback failed', error);
  } finally {
    ratingsUnderWay.delete(`${blockId} ${feedback}`);
  }
}

/** Rejects with "empty" when there is nothing to copy. */
export async function copyTextToClipboard(text: string) {
  const trimmed = text.trim();
  if (!trimmed) throw new Error('empty');
  await clipboard().setStringAsync(trimmed);
}
