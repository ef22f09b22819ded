import type { AttachmentCard } from '@/attachments/types';
import { serverNow } from '@/service/utils/serverNow';

import {
  applyCancelToPending,
  applyFailureToPending,
  type BotMessageBlock,
  createUserAndPendingBlocks,
  finalizePendingOnComplete,
  reduceIncomingBlock,
} from './blocks';
import type { ChatSsePayload } from './stream/ssePayload';
import type { ChatResumeRequest, ChatSendRequest, ChatStreamCallbacks, ChatTransport } from './stream/streamTransport';

/** Binds a transport to the rules by which a conversation changes. */
export interface ChatEngine {
  createUserAndPending(
    chatId: string,
    message: string,
    attachmentCards?: AttachmentCard[],
  ): { userMessage: BotMessageBlock; pendingMessage: BotMessageBlock };
  reduceIncoming(list: BotMessageBlock[], payload: ChatSsePayload): BotMessageBlock[];
  applyFailure(list: BotMessageBlock[]): BotMessageBlock[];
  applyCancel(list: BotMessageBlock[]): BotMessageBlock[];
  finalizePending(list: BotMessageBlock[]): BotMessageBlock[];
  send(request: ChatSendRequest, callbacks: ChatStreamCallbacks): Promise<void>;
  resumeStream(request: ChatResumeRequest, callbacks: ChatStreamCallbacks): Promise<void>;
  cancel(): void;
}

export function createChatEngine(transport: ChatTransport, pendingErrorMessage?: () => string): ChatEngine {
  return {
    createUserAndPending: (chatId, message, attachmentCards) => {
      const now = serverNow();
      const blockId = `${now}${Math.random().toString(36).slice(2)}`;
      return createUserAndPendingBlocks(chatId, message, now, blockId, attachmentCards);
    },
    reduceIncoming: (list, payload) => reduceIncomingBlock(list, payload),
    applyFailure: (list) => applyFailureToPending(list, pendingErrorMessage?.()),
    applyCancel: (list) => applyCancelToPending(list),
    finalizePending: (list) => finalizePendingOnComplete(list, pendingErrorMessage?.()),
    send: async (request, callbacks) => {
      await transport.send(request, callbacks);
    },
    resumeStream: async (request, callbacks) => {
      if (transport.resumeStream) await transport.resumeStream(request, callbacks);
      else callbacks.onError(new Error('resumeStream is not supported'));
    },
    cancel: () => transport.cancel?.(),
  };
}

export interface ChatSendUiState {
  isStreaming: boolean;
  isConnecting: boolean;
  retryCount: number;
  lastError?: string;
}

export const initialChatSendUiState: ChatSendUiState = { isStreaming: false, isConnecting: false, retryCount: 0 };

export type ChatSendUiAction =
  | { type: 'send_error'; payload: string }
  | {
      type:
        'send_started' | 'streaming_started' | 'send_completed' | 'retry_incremented' | 'cancelled' | 'session_reset';
    };

/** Screens compare the record itself: a step gives a new one, an event that changes nothing gives the same. */
export function chatSendUiReducer(state: ChatSendUiState, action: ChatSendUiAction): ChatSendUiState {
  switch (action.type) {
    case 'send_started':
      return { ...state, isConnecting: true, isStreaming: false, lastError: undefined };
    case 'streaming_started':
      return state.isConnecting || !state.isStreaming ? { ...state, isConnecting: false, isStreaming: true } : state;
    case 'send_completed':
      return { ...state, isConnecting: false, isStreaming: false, retryCount: 0 };
    case 'send_error':
      return { ...state, isConnecting: false, isStreaming: false, lastError: action.payload };
    case 'retry_incremented':
      return { ...state, retryCount: state.retryCount + 1 };
    case 'cancelled':
      return { ...state, isConnecting: false, isStreaming: false, lastError: undefined };
    case 'session_reset':
      return initialChatSendUiState;
    default:
      return state;
  }
}
