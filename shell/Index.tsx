import { Redirect } from 'expo-router';
import { StatusBar } from 'expo-status-bar';
import { ActivityIndicator, View } from 'react-native';

import { useLocaleStore } from '@/i18n/localeStore';
import { WithAuthGuard } from '@/session/AuthGuard';
import { useAuthStore } from '@/session/authStore';

import { useAppColorScheme, useThemeStore } from './theme';

const COLORS = {
  light: { background: '#ffffff', indicator: '#6A00E1' },
  dark: { background: '#0c0c0e', indicator: '#c4a6ff' },
};

/** The first screen of every start, and of most links from outside. */
export function Index() {
  const authReady = useAuthStore((state) => state.hydrated);
  const signedIn = useAuthStore((state) => Boolean(state.token));
  const localeReady = useLocaleStore((state) => state.hydrated);
  const themeReady = useThemeStore((state) => state.hydrated);
  const { background, indicator } = COLORS[useAppColorScheme()];

  if (!authReady || !localeReady || !themeReady) {
    return (
      <View className="flex-1 items-center justify-center" style={{ backgroundColor: background }}>
        <StatusBar style="dark" />
        <ActivityIndicator size="large" color={indicator} />
      </View>
    );
  }
  if (!signedIn) return <Redirect href="/(auth)" />;
  return (
    <WithAuthGuard>
      <Redirect href="/(tabs)/home" />
    </WithAuthGuard>
  );
}
