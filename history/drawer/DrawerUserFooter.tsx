/*
 * Draws the user's card at the foot of the drawer, with avatar, name and account, and a settings
 * button beside it. Both parts call the same handler. The texts come straight from the session
 * stores, so the card follows them by itself, and a dash stands in for whatever is not known. The
 * space under the card depends on the window layout and the safe area.
 */
import { Pressable, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { nameBesideText } from '@/platform/accessibility';
import { useAuthStore } from '@/session/authStore';
import { useUserProfileStore } from '@/session/profileStore';
import { formatDisplayPhone, resolveUserAvatarDisplay } from '@/shell/ui-kit/avatar';
import { getPromptInputBottomPadding, useSplitLayout } from '@/shell/ui-kit/splitLayout';
import { UserAvatarImage } from '@/shell/ui-kit/UserAvatarImage';

import { DrawerSettingsIcon } from '../icons';
import { DRAWER_BOTTOM_MARGIN, DRAWER_BOTTOM_MARGIN_ABOVE_SAFE, DRAWER_MENU_PAD_H } from '../styles';

/**
 * Shown in place of a blank text, so both lines keep their height.
 */
const NOTHING = '—';

/** Beside the composer of a split window, the card stands as high as that does. */
function useBottomMargin() {
  const { bottom } = useSafeAreaInsets();
  // The hook inside this condition runs on each render, as it is called before the test; moving it
  // behind another condition would break the order of hooks.
  if (useSplitLayout().split) return getPromptInputBottomPadding(bottom);
  // With a bottom inset of 34 the margin is 34 plus the smaller-screen-independent extra constant;
  // with an inset of 0 the plain margin is used instead.
  return bottom > 0 ? bottom + DRAWER_BOTTOM_MARGIN_ABOVE_SAFE : DRAWER_BOTTOM_MARGIN;
}

interface DrawerUserFooterProps {
  onOpenSettings?: () => void;
  settingsLabel: string;
}

export function DrawerUserFooter({ onOpenSettings, settingsLabel }: DrawerUserFooterProps) {
  const userId = useAuthStore((state) => state.userId);
  const profile = useUserProfileStore((state) => state.profile);
  const identities = useUserProfileStore((state) => state.accountIdentities);
  // The "||" matters: a name of spaces trims to an empty string, which "??" would let through.
  const nickname = profile?.nickname.trim() || NOTHING;
  // The email comes first, then the formatted phone, then the dash. A blank email counts as
  // missing, so the phone is shown.
  const account = identities?.email?.trim() || formatDisplayPhone(identities?.phone?.trim()) || NOTHING;
  // Shared by the card and the gear. Without a handler both are disabled, and "as const" keeps the
  // role a literal type that Pressable accepts.
  const button = {
    role: 'button',
    disabled: !onOpenSettings,
    onPress: onOpenSettings,
  } as const;
  return (
    <View
      className="flex-row items-center rounded-[20px] border border-line bg-surface py-2 pl-3 pr-1.5"
      style={{ marginHorizontal: DRAWER_MENU_PAD_H, marginTop: 8, marginBottom: useBottomMargin() }}
    >
      <Pressable
        {...button}
        {...nameBesideText(settingsLabel, `${nickname} ${account}`)}
        className="min-w-0 flex-1 flex-row items-center gap-2.5 active:opacity-80"
      >
        <UserAvatarImage avatar={resolveUserAvatarDisplay(profile, userId)} size={38} />
        <View className="min-w-0 flex-1 gap-0.5">
          <Text
            numberOfLines={1}
            allowFontScaling={false}
            className="font-geist-bold text-[14px] leading-[18px] text-ink"
          >
            {nickname}
          </Text>
          <Text
            numberOfLines={1}
            allowFontScaling={false}
            className="font-geist text-[11px] leading-[15px] text-ink-mute"
          >
            {account}
          </Text>
        </View>
      </Pressable>
      <Pressable
        {...button}
        accessibilityLabel={settingsLabel}
        className="size-11 items-center justify-center rounded-full active:opacity-80"
      >
        <DrawerSettingsIcon size={19} color="#000000" />
      </Pressable>
    </View>
  );
}
