import type { BotMessageBlock } from '@/chat/engine/blocks';

/** Keeps the accounts in step with the chat on screen, once there are accounts. */
export function useBrokerChatObserver(
  _chatKey: string | undefined,
  _messages: readonly BotMessageBlock[],
  _state: { busy: boolean; historyLoading: boolean },
) {}
