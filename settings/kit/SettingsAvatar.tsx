import { LinearGradient } from 'expo-linear-gradient';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';

import { type AvatarProfile, resolveUserAvatarDisplay } from '@/shell/ui-kit/avatar';
import { UserAvatarImage } from '@/shell/ui-kit/UserAvatarImage';

const DIAMETERS = { small: 50, large: 86 };

interface SettingsAvatarProps {
  size: keyof typeof DIAMETERS;
  profile?: AvatarProfile | null;
  userId?: string | null;
  /** Picture and name for somebody whose profile is not at hand. */
  uri?: string | null;
  nickname?: string | null;
  changeHint?: string;
  onPress?: () => void;
  loading?: boolean;
}

const BusyCover = () => (
  <View className="absolute inset-0 items-center justify-center bg-black/40">
    <ActivityIndicator size="small" color="#FFFFFF" />
  </View>
);

const HintStrip = ({ hint }: { hint: string }) => (
  <LinearGradient colors={['transparent', 'rgba(0,0,0,0.56)', 'rgba(0,0,0,0.72)']} style={styles.strip}>
    <Text
      numberOfLines={1}
      adjustsFontSizeToFit
      minimumFontScale={0.75}
      className="text-center font-geist-bold text-[8.5px] text-white"
    >
      {hint}
    </Text>
  </LinearGradient>
);

export function SettingsAvatar({
  size,
  profile,
  userId,
  uri,
  nickname,
  changeHint,
  onPress,
  loading,
}: SettingsAvatarProps) {
  const standIn = nickname || uri ? { userId: userId ?? '', avatar: uri ?? '', nickname: nickname ?? '' } : undefined;
  const picture = (
    <UserAvatarImage avatar={resolveUserAvatarDisplay(profile ?? standIn, userId)} size={DIAMETERS[size]}>
      {loading ? <BusyCover /> : changeHint ? <HintStrip hint={changeHint} /> : null}
    </UserAvatarImage>
  );
  if (!onPress) return picture;
  return (
    <Pressable
      role="button"
      aria-label={changeHint}
      aria-busy={loading}
      disabled={loading}
      onPress={onPress}
      className="rounded-full active:opacity-80"
    >
      {picture}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  // The hint stands high enough for the circle to be as wide as it is.
  strip: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    paddingTop: 10,
    paddingBottom: 15,
    paddingHorizontal: 10,
  },
});
