import { useEffect } from 'react';

import { useAuthStore } from '@/session/authStore';

import { useHomeChatDrawer } from './HomeChatDrawerProvider';

/** Loads the chats of whoever reaches the tabs. */
export function ChatHistoryTabBootstrap() {
  const token = useAuthStore((state) => state.token);
  const { resetAndLoad, clearHistory } = useHomeChatDrawer();
  useEffect(() => {
    if (token) void resetAndLoad();
    else clearHistory();
  }, [token, resetAndLoad, clearHistory]);
  return null;
}
