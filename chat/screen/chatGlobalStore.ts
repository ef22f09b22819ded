import { create } from 'zustand';

import { type BotMessageDefault, getChatConfig } from '@/chat/engine/chatService';

interface ChatGlobalState {
  tips: unknown[];
  /** What the service suggests for an empty chat. */
  botMessageDefault?: BotMessageDefault;
  initGlobalConfig: () => Promise<void>;
}

export const useChatGlobalStore = create<ChatGlobalState>()((set) => ({
  tips: [],
  botMessageDefault: undefined,
  initGlobalConfig: async () => {
    const botMessageDefault = (await getChatConfig()) ?? undefined;
    set({ botMessageDefault, tips: [] });
  },
}));
