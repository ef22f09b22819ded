import { Image } from 'expo-image';
import { LinearGradient } from 'expo-linear-gradient';
import { useId } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import Svg, { Defs, RadialGradient, Rect, Stop } from 'react-native-svg';

import {
  createCachedRemoteImageSource,
  REMOTE_IMAGE_CACHE_POLICY,
  REMOTE_IMAGE_TRANSITION_MS,
} from '@/shell/ui-kit/remoteImages';

import { HOT_ART_FALLBACK_GRADIENT } from '../cardConstants';
import type { HotArtTheme } from '../hotCards';

const THEME_STOPS = [0, 0.52, 1] as const;
const SHADE = {
  colors: ['rgba(255,255,255,0.08)', 'rgba(10,11,14,0.14)', 'rgba(5,6,8,0.56)', 'rgba(0,0,0,0.96)'],
  locations: [0, 0.3, 0.61, 1],
} as const;
/** How much larger the cover would be at a visual t of 0. */
const COVER_ZOOM = 0.06;

export const hotCardHasCoverImage = (url?: string | null): url is string => Boolean(url?.trim());

function Cover({ url, stackVisualSv }: { url: string; stackVisualSv: SharedValue<number> }) {
  const reveal = useAnimatedStyle(() => {
    const t = stackVisualSv.get();
    return { opacity: t, transform: [{ scale: 1 + (1 - t) * COVER_ZOOM }] };
  });
  return (
    <Animated.View style={[StyleSheet.absoluteFill, reveal]}>
      <Image
        accessibilityLabel=""
        source={createCachedRemoteImageSource(url)}
        contentFit="cover"
        cachePolicy={REMOTE_IMAGE_CACHE_POLICY}
        recyclingKey={url}
        transition={REMOTE_IMAGE_TRANSITION_MS}
        style={StyleSheet.absoluteFill}
      />
    </Animated.View>
  );
}

function Highlight() {
  const id = useId();
  return (
    <Svg width="100%" height="100%" style={StyleSheet.absoluteFill}>
      <Defs>
        <RadialGradient id={id} cx="50%" cy="18%" fx="50%" fy="18%" r="20%">
          <Stop offset={0} stopColor="#FFFFFF" stopOpacity={0.4} />
          <Stop offset={1} stopColor="#FFFFFF" stopOpacity={0} />
        </RadialGradient>
      </Defs>
      <Rect width="100%" height="100%" fill={`url(#${id})`} />
    </Svg>
  );
}

interface HotCardArtBackgroundProps {
  theme: HotArtTheme;
  coverImageUrl?: string;
  stackVisualSv: SharedValue<number>;
}

export function HotCardArtBackground({ theme, coverImageUrl, stackVisualSv }: HotCardArtBackgroundProps) {
  return (
    <View aria-hidden style={[StyleSheet.absoluteFill, { pointerEvents: 'none' }]}>
      <LinearGradient
        colors={HOT_ART_FALLBACK_GRADIENT[theme]}
        locations={THEME_STOPS}
        style={StyleSheet.absoluteFill}
      />
      {hotCardHasCoverImage(coverImageUrl) && <Cover url={coverImageUrl} stackVisualSv={stackVisualSv} />}
      <LinearGradient {...SHADE} style={StyleSheet.absoluteFill} />
      <Highlight />
    </View>
  );
}
