import { useEffect } from 'react';

import { loadChatGray, resetChatGray } from '@/chat/engine/chatGray';
import { toolPresentationApi } from '@/chat/engine/chatService';
import { useChatProSettingsStore } from '@/service/proSettings';
import { useAuthStore } from '@/session/authStore';

async function fetchChatGray() {
  const { data } = await toolPresentationApi.getChatGray();
  return data?.toolPresentationV2Enabled === true;
}

/** The Pro mode of whoever is signed in. Several composers may use it at once: the stores load once for all. */
export function useChatProSettings() {
  const userId = useAuthStore((state) => (state.token && state.userId) || null);
  const isVisible = useChatProSettingsStore((state) => state.isProVisible);
  const isProEnabled = useChatProSettingsStore((state) => state.isProEnabled);
  const isProSaving = useChatProSettingsStore((state) => state.isProSaving);
  const handleTogglePro = useChatProSettingsStore((state) => state.toggle);

  useEffect(() => {
    const settings = useChatProSettingsStore.getState();
    if (userId) {
      void settings.load();
      void loadChatGray(userId, fetchChatGray);
    } else {
      settings.reset();
      resetChatGray();
    }
  }, [userId]);

  return { isProVisible: Boolean(userId) && isVisible, isProEnabled, isProSaving, handleTogglePro };
}
