import { type BotMessageBlock, resolveAssistantMessageText } from '@/chat/engine/blocks';
import { splitContentByCards } from '@/chat/text/markers';

/** Every card with proposed orders is confirmed with the same words, so that two of them can't be told apart. */
export const countOrderCards = (answers: readonly BotMessageBlock[]) =>
  answers
    .flatMap((answer) => splitContentByCards(resolveAssistantMessageText(answer)))
    .filter((segment) => segment.kind === 'card' && segment.cardType === 'placeOrder').length;
