import { LinearGradient } from 'expo-linear-gradient';
import type { Drawer } from 'expo-router/drawer';
import type { ComponentProps } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { screenHeaderNavContainerStyle } from '@/shell/header/layout';
import { useTheme } from '@/shell/ui-kit/theme';

import { ChatTabHeaderLeft, ChatTabHeaderRight, HomeTabHeaderLeft, HomeTabHeaderRight } from './TabHeaderButtons';

type ScreenOptions = Exclude<
  ComponentProps<typeof Drawer>['screenOptions'],
  undefined | ((...args: never[]) => unknown)
>;

const FADE_STOPS = [0, 0.55, 1] as const;
const LIGHT_FADE = ['#FAFAFA', 'rgba(250,250,250,0.62)', 'rgba(250,250,250,0)'] as const;
const DARK_FADE = ['#000000', 'rgba(0,0,0,0.55)', 'rgba(0,0,0,0)'] as const;

/** Fades what scrolls beneath the header. */
export function HomeFloatingHeaderBackground() {
  return (
    <View className="overflow-hidden" style={[StyleSheet.absoluteFill, { pointerEvents: 'none' }]}>
      <LinearGradient
        colors={useTheme().isDark ? DARK_FADE : LIGHT_FADE}
        locations={FADE_STOPS}
        style={StyleSheet.absoluteFill}
      />
    </View>
  );
}

/** Its ground has the page's colour, and so shows only while a card or a text passes beneath it. */
export function ScreenHeaderBrandTitle() {
  const { isDark } = useTheme();
  return (
    <Text
      role="heading"
      numberOfLines={1}
      allowFontScaling={false}
      className="rounded-full px-3.5 py-1.5 font-geist-bold"
      style={{
        fontSize: 15.2,
        letterSpacing: -0.15,
        color: isDark ? '#fafafa' : '#000000',
        backgroundColor: isDark ? '#000000' : '#FAFAFA',
      }}
    >
      Velta AI
    </Text>
  );
}

export const buildDrawerScreenHeaderOptions = (isDark: boolean): ScreenOptions => ({
  ...screenHeaderNavContainerStyle,
  headerShown: true,
  headerTitle: '',
  headerTitleAlign: 'center',
  headerStyle: { backgroundColor: isDark ? '#000000' : '#FAFAFA' },
  headerTintColor: isDark ? '#ffffff' : '#000000',
  headerShadowVisible: false,
  headerTitleStyle: { includeFontPadding: false, textAlignVertical: 'center' },
});

const buildFloatingHeaderOptions = (isDark: boolean): ScreenOptions => ({
  ...buildDrawerScreenHeaderOptions(isDark),
  headerTransparent: true,
  headerStyle: { backgroundColor: 'transparent' },
  headerBackground: () => <HomeFloatingHeaderBackground />,
  headerTitle: () => <ScreenHeaderBrandTitle />,
});

export const buildHomeFloatingHeaderOptions = (isDark: boolean): ScreenOptions => ({
  ...buildFloatingHeaderOptions(isDark),
  headerLeft: () => <HomeTabHeaderLeft />,
  headerRight: () => <HomeTabHeaderRight />,
});

export const buildChatFloatingHeaderOptions = (isDark: boolean): ScreenOptions => ({
  ...buildFloatingHeaderOptions(isDark),
  headerLeft: () => <ChatTabHeaderLeft />,
  headerRight: () => <ChatTabHeaderRight />,
});
