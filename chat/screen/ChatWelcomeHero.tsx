import { Image } from 'expo-image';
import { Text, View } from 'react-native';

import { headlineStyle } from '@/home/typography';
import { useTranslation } from '@/i18n/useTranslation';
import { useUserProfileStore } from '@/session/profileStore';
import { useIsDarkMode } from '@/shell/ui-kit/theme';

import { useChatGreetingPeriod } from './useChatGreetingPeriod';

export { resolveChatGreetingPeriod } from './greeting';
export { useChatGreetingPeriod } from './useChatGreetingPeriod';

/** Greets the person while the chat is still empty. */
export function ChatWelcomeHero() {
  const { t } = useTranslation('chat');
  const isDark = useIsDarkMode();
  const period = useChatGreetingPeriod();
  const name = useUserProfileStore((state) => state.profile?.nickname?.trim());
  return (
    <View className="items-center justify-center gap-[14px] px-6 pb-[34px]">
      <Image
        accessibilityLabel=""
        source={require('@/src/assets/chat-welcome-logo.png')}
        contentFit="contain"
        accessible={false}
        style={{ width: 50, height: 50, opacity: 0.96 }}
      />
      <Text
        role="heading"
        numberOfLines={2}
        className="text-center"
        style={[headlineStyle('en'), { marginBottom: 0, color: isDark ? '#fafafa' : '#000000' }]}
      >
        {name ? t(`greeting.${period}`, { name }) : t(`greeting.${period}Plain`)}
      </Text>
    </View>
  );
}
