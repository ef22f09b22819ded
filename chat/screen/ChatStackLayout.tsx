import { Stack } from 'expo-router';
import { useEffect } from 'react';

import { useAuthStore } from '@/session/authStore';
import { PrivacyPolicyChatGuard } from '@/shell/consent/PrivacyPolicyChatGuard';

import { useChatGlobalStore } from './chatGlobalStore';

/** Loads what an empty chat suggests, also for whoever signs in later. */
export function useChatStackBootstrap() {
  const initGlobalConfig = useChatGlobalStore((state) => state.initGlobalConfig);
  const hasTips = useChatGlobalStore((state) => state.tips.length > 0);
  const userId = useAuthStore((state) => state.userId);
  useEffect(() => void initGlobalConfig(), [initGlobalConfig]);
  useEffect(() => {
    if (userId && !hasTips) void initGlobalConfig();
  }, [userId, hasTips, initGlobalConfig]);
}

/** The new-chat screen and the open chats, for people who have agreed to the privacy policy. */
export function ChatStackLayout() {
  useChatStackBootstrap();
  return (
    <PrivacyPolicyChatGuard>
      <Stack screenOptions={{ headerShown: false, animation: 'none' }}>
        <Stack.Screen name="index" />
        <Stack.Screen name="[chatId]" />
      </Stack>
    </PrivacyPolicyChatGuard>
  );
}
