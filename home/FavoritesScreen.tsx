import { Stack } from 'expo-router';
import { ScrollView, Text } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';

import { favoritesPageBackground } from '@/hot-trades/cardConstants';
import { useTranslation } from '@/i18n/useTranslation';
import { WithAuthGuard } from '@/signin/AuthGuard';

export function FavoritesScreen() {
  const { t } = useTranslation('feed');
  const backgroundColor = favoritesPageBackground();
  return (
    <WithAuthGuard>
      <Stack.Screen
        options={{
          headerShown: true,
          title: '我的收藏',
          headerBackButtonDisplayMode: 'minimal',
          headerRight: () => null,
          headerShadowVisible: false,
          headerStyle: { backgroundColor },
          headerTintColor: '#000000',
          headerTitleStyle: { fontWeight: 'bold', color: '#000000' },
        }}
      />
      <SafeAreaView edges={['bottom', 'left', 'right']} style={{ flex: 1, backgroundColor }}>
        <ScrollView contentContainerClassName="grow items-center justify-center p-8">
          <Text className="text-center font-geist text-[15px] text-ink-soft">{t('favoritesEmpty')}</Text>
        </ScrollView>
      </SafeAreaView>
    </WithAuthGuard>
  );
}
