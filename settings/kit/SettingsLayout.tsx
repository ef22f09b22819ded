import type { ReactNode } from 'react';
import { Pressable, type ScrollViewProps, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { CONTENT_MAX_WIDTH, FULL_WIDTH, useContentFrame } from '@/shell/ui-kit/contentFrame';
import { goBackOr } from '@/shell/ui-kit/goBack';
import { KeyboardScroll } from '@/shell/ui-kit/KeyboardScroll';

import { IconBack } from './icons';
import {
  SETTINGS_BACK_BUTTON,
  SETTINGS_HEADER_TOP,
  settingsBackButtonShadow,
  settingsContentPadding,
  settingsHeaderPadding,
} from './tokens';

interface SettingsBackButtonProps {
  onPress: () => void;
  accessibilityLabel?: string;
  iconColor?: string;
}

export const SettingsBackButton = ({
  onPress,
  accessibilityLabel = '返回',
  iconColor = '#000000',
}: SettingsBackButtonProps) => (
  <Pressable
    role="button"
    accessibilityLabel={accessibilityLabel}
    onPress={onPress}
    className="active:opacity-70"
    style={[SETTINGS_BACK_BUTTON, settingsBackButtonShadow]}
  >
    <IconBack color={iconColor} />
  </Pressable>
);

interface SettingsLayoutProps {
  title: string;
  onBack?: () => void;
  headerRight?: ReactNode;
  children?: ReactNode;
}

/** A screen that was opened by its address has none below it. */
export const goBackInSettings = () => goBackOr('/(settings)/me');

export function SettingsLayout({ title, onBack = goBackInSettings, headerRight, children }: SettingsLayoutProps) {
  const { top } = useSafeAreaInsets();
  const { left, right } = useContentFrame(FULL_WIDTH);
  return (
    <View className="flex-1 bg-page" style={{ paddingLeft: left, paddingRight: right }}>
      <View
        className="flex-row items-center justify-between gap-3"
        style={[settingsHeaderPadding, { paddingTop: top + SETTINGS_HEADER_TOP }]}
      >
        <SettingsBackButton onPress={() => onBack()} />
        <Text role="heading" numberOfLines={1} className="shrink font-geist-bold text-[17px] text-ink">
          {title}
        </Text>
        <View className="items-end" style={{ minWidth: SETTINGS_BACK_BUTTON.width }}>
          {headerRight}
        </View>
      </View>
      <View className="flex-1">{children}</View>
    </View>
  );
}

const COLUMN = { ...settingsContentPadding, width: '100%', maxWidth: CONTENT_MAX_WIDTH, alignSelf: 'center' } as const;

/** The scrolling body of a page: in a wide window, a centred column. */
export const SettingsContent = (props: ScrollViewProps) => <KeyboardScroll contentContainerStyle={COLUMN} {...props} />;
