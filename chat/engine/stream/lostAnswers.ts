import { type BotMessageBlock, isActiveAnswer, isBlank, resolveAssistantMessageText, serviceBlockId } from '../blocks';

/** The line has failed, so nobody knows how far the service has come. */
export class LostConnectionError extends Error {}

interface LostAnswer {
  /** Known once an event has named it. */
  blockId?: string;
  question?: string;
  /** Whether a block was there before the question was sent. */
  isEarlier: (block: BotMessageBlock) => boolean;
}

/**
 * Looks in a chat, as the service has it, for an answer whose stream was lost. A question that stands there without one
 * has arrived: its answer counts as running, and has no id yet.
 */
export function findLostAnswer(blocks: readonly BotMessageBlock[], lost: LostAnswer): BotMessageBlock | undefined {
  const own = lost.blockId && blocks.find(({ blockId }) => blockId === lost.blockId);
  if (own) return own;
  const asked = blocks.findLastIndex(({ role }) => role === 'user');
  const question = blocks[asked];
  // Replies that were written elsewhere can stand behind it. The newest block alone may be all that was read.
  const answer = question || blocks.length === 1 ? blocks[asked + 1] : undefined;
  const isSameQuestion = question?.message?.trim() === lost.question?.trim();
  if (question && !answer) {
    return isSameQuestion && !lost.isEarlier(question) ? { role: 'assistant', status: 'running' } : undefined;
  }
  if (!answer || (lost.blockId && answer.blockId) || lost.isEarlier(answer)) return undefined;
  // The device may never have seen the answer before: it was stopped at once, or the chat had not loaded.
  return question?.message && lost.question && !isSameQuestion ? undefined : answer;
}

export const isEmptyAnswer = (answer: BotMessageBlock) => isBlank(resolveAssistantMessageText(answer));

/** Has begun to show, and the service can tell the rest. */
export const isHalfAnswer = (block: BotMessageBlock) =>
  isActiveAnswer(block) && Boolean(serviceBlockId(block)) && !isEmptyAnswer(block);

/** Only an answer that says so is stored as unfinished, and resumed. */
export const asRunning = (answer: BotMessageBlock): BotMessageBlock => ({ ...answer, status: 'running' });

/** Parts a chat as the service has it from the replies that were written elsewhere while its last answer still runs. */
export function splitBehindRunning(list: BotMessageBlock[]): [BotMessageBlock[], BotMessageBlock[]] {
  const asked = list.findLastIndex(({ role }) => role === 'user');
  const end = list.findIndex((block, at) => at > asked && block.status === 'running' && serviceBlockId(block)) + 1;
  return end > 0 && end < list.length ? [list.slice(0, end), list.slice(end)] : [list, []];
}
