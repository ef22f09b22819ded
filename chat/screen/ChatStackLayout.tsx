import { Stack } from 'expo-router';
import { useNavigationState } from 'expo-router/react-navigation';
import { useEffect } from 'react';

import { useAuthStore } from '@/session/authStore';
import { PrivacyPolicyChatGuard } from '@/shell/consent/PrivacyPolicyChatGuard';

import { useChatGlobalStore } from './chatGlobalStore';
import { keepOneChatScreen } from './keepOneChatScreen';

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

/** The new-chat screen or the open chat, for people who have agreed to the privacy policy. */
export function ChatStackLayout() {
  useChatStackBootstrap();
  // The drawer would keep the chat mounted beside home. Its session lives on, and the next visit starts afresh.
  const isHomeShown = useNavigationState(({ routes, index }) => routes[index]?.name === 'home');
  if (isHomeShown) return null;
  return (
    <PrivacyPolicyChatGuard>
      <Stack screenOptions={{ headerShown: false, animation: 'none' }} screenListeners={keepOneChatScreen}>
        <Stack.Screen name="index" />
        <Stack.Screen name="[chatId]" />
      </Stack>
    </PrivacyPolicyChatGuard>
  );
}
