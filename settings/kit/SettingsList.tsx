import clsx from 'clsx';
import type { ReactNode } from 'react';
import { type PressableStateCallbackType, Text, View } from 'react-native';

import { LayoutPressable } from '@/shell/ui-kit/LayoutPressable';

import { IconChevronRight } from './icons';
import { SETTINGS_ITEM_BORDER, SETTINGS_LIST, settingsGlassShadow } from './tokens';

export const SettingsList = ({ children }: { children: ReactNode }) => (
  <View style={[SETTINGS_LIST, settingsGlassShadow]}>{children}</View>
);

interface SettingsListItemProps {
  icon: ReactNode;
  label: string;
  /** Takes the place of the chevron. */
  trailing?: string;
  danger?: boolean;
  subtleDanger?: boolean;
  /** Off on the last row of a list. */
  showBorder?: boolean;
  badge?: boolean;
  onPress?: () => void;
}

const shadeWhilePressed = ({ pressed }: PressableStateCallbackType) =>
  pressed && { backgroundColor: 'rgba(0,0,0,0.03)' };

export function SettingsListItem({
  icon,
  label,
  trailing,
  danger,
  subtleDanger,
  showBorder = true,
  badge = false,
  onPress,
}: SettingsListItemProps) {
  return (
    <LayoutPressable
      role={onPress && 'button'}
      disabled={!onPress}
      onPress={onPress}
      style={shadeWhilePressed}
      className={clsx('flex-row items-center gap-x-3 px-4', trailing && 'flex-wrap content-center')}
      contentStyle={[{ minHeight: subtleDanger ? 46 : 52 }, showBorder && SETTINGS_ITEM_BORDER]}
    >
      <View className="w-[17px] shrink-0 items-center">{icon}</View>
      <Text
        className={clsx('shrink font-geist-bold text-[14.4px]', danger ? 'text-down' : 'text-black')}
        style={subtleDanger && { color: 'rgba(224,53,53,0.62)' }}
      >
        {label}
      </Text>
      <View className={clsx('ml-auto flex-row items-center gap-2', trailing && 'shrink')}>
        {badge && <View testID="settings-badge" className="size-2 rounded-full bg-[#FF3B30]" />}
        {trailing ? (
          <Text className="shrink text-right font-geist text-[13px] text-ink-mute">{trailing}</Text>
        ) : (
          onPress && !danger && <IconChevronRight />
        )}
      </View>
    </LayoutPressable>
  );
}
