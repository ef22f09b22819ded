import { Image } from 'expo-image';
import { StyleSheet, Text, View } from 'react-native';
import Animated, { type SharedValue } from 'react-native-reanimated';

import { absoluteFillObject } from '@/service/utils/absoluteFillObject';

import type { AccountCardTheme } from './accountCardThemes';
import { GHOST_COLOR_1, GHOST_COLOR_2, useQuintaraGhostStyles, useQuintaraGlitchStyle } from './paperMotion';

interface Holder {
  displayName?: string;
  secondLine?: string;
  avatarUrl?: string;
  brandLogoUri: string;
  theme: AccountCardTheme;
  isPaper: boolean;
}

/** Avatar, name and second line. On a paper card they jerk now and then, and two ghosts flash beside them. */
export function AccountHolder({ clock, ...holder }: Holder & { clock: SharedValue<number> }) {
  const glitch = useQuintaraGlitchStyle(clock);
  const { g1, g2 } = useQuintaraGhostStyles(clock);
  return (
    <View className="min-w-0 flex-1">
      {holder.isPaper && (
        <>
          <Animated.View aria-hidden style={[styles.ghost, g1]}>
            <ContentRow {...holder} tint={GHOST_COLOR_1} />
          </Animated.View>
          <Animated.View aria-hidden style={[styles.ghost, g2]}>
            <ContentRow {...holder} tint={GHOST_COLOR_2} />
          </Animated.View>
        </>
      )}
      <Animated.View style={glitch}>
        <ContentRow {...holder} />
      </Animated.View>
    </View>
  );
}

function ContentRow({ tint, ...holder }: Holder & { tint?: string }) {
  const { displayName, secondLine, avatarUrl, brandLogoUri, theme, isPaper } = holder;
  const photo = avatarUrl?.trim();
  const picture = photo || brandLogoUri;
  return (
    <View className="flex-row items-center gap-3">
      <View
        style={[
          styles.avatar,
          { borderColor: tint ?? theme.avatarBorder, backgroundColor: tint ?? theme.avatarBg },
          !isPaper && styles.avatarShadow,
        ]}
      >
        {picture ? (
          <Image
            source={{ uri: picture }}
            accessibilityLabel=""
            tintColor={tint}
            contentFit={photo ? 'cover' : 'contain'}
            style={photo ? styles.photo : styles.logo}
          />
        ) : null}
      </View>
      <View className="min-w-0 flex-1 gap-1">
        <Text
          numberOfLines={1}
          className={isPaper ? 'font-mono text-[16px] font-semibold' : 'font-geist-bold text-[16.96px]'}
          style={[styles.name, { color: tint ?? theme.heading }]}
        >
          {displayName?.trim() || '—'}
        </Text>
        {secondLine ? (
          <Text numberOfLines={1} className="font-mono" style={[styles.secondLine, { color: tint ?? theme.muted }]}>
            {secondLine}
          </Text>
        ) : null}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  ghost: { ...absoluteFillObject, pointerEvents: 'none' },
  avatar: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    borderRadius: 22,
    borderWidth: 2,
  },
  avatarShadow: { boxShadow: '0px 3px 8px rgba(93,96,144,0.09)' },
  photo: { width: 44, height: 44 },
  logo: { width: 27, height: 34 },
  name: { lineHeight: 22.9, letterSpacing: 0 },
  secondLine: { fontSize: 11.2, lineHeight: 16.8 },
});
