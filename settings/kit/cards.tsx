import type { ReactNode } from 'react';
import { Pressable, Text, View } from 'react-native';

import type { AvatarProfile } from '@/shell/ui-kit/avatar';

import { IconChevronRight } from './icons';
import { SettingsAvatar } from './SettingsAvatar';
import { NO_VALUE, SETTINGS_CARD, SETTINGS_FIELD_CARD, settingsGlassShadow } from './tokens';

export const SettingsCopyCard = ({ children }: { children: ReactNode }) => (
  <View className="p-[18px]" style={[SETTINGS_CARD, settingsGlassShadow]}>
    {typeof children === 'string' ? (
      <Text className="font-geist text-[14px] leading-[22px] text-ink-soft">{children}</Text>
    ) : (
      children
    )}
  </View>
);

interface SettingsAccountFieldProps {
  label: string;
  children: ReactNode;
}

export const SettingsAccountField = ({ label, children }: SettingsAccountFieldProps) => (
  <View className="mb-3 gap-1.5 px-4 py-3.5" style={[SETTINGS_FIELD_CARD, settingsGlassShadow]}>
    <Text className="font-geist-medium text-[12px] text-ink-mute">{label}</Text>
    {children}
  </View>
);

interface SettingsProfileCardProps {
  profile?: AvatarProfile | null;
  userId?: string | null;
  nickname?: string | null;
  /** The second line: whatever names the account. */
  email?: string | null;
  avatarUri?: string | null;
  onPress: () => void;
}

export const SettingsProfileCard = ({
  profile,
  userId,
  nickname,
  email,
  avatarUri,
  onPress,
}: SettingsProfileCardProps) => (
  <Pressable
    role="button"
    onPress={onPress}
    className="mb-4 flex-row items-center gap-3.5 p-4 active:opacity-80"
    style={[SETTINGS_CARD, settingsGlassShadow]}
  >
    <SettingsAvatar size="small" profile={profile} userId={userId} uri={avatarUri} nickname={nickname} />
    <View className="min-w-0 flex-1 gap-1">
      <Text numberOfLines={1} className="font-geist-bold text-[16px] text-ink">
        {nickname?.trim() || NO_VALUE}
      </Text>
      <Text numberOfLines={1} className="font-geist text-[13px] text-ink-mute">
        {email?.trim() || NO_VALUE}
      </Text>
    </View>
    <IconChevronRight />
  </Pressable>
);
