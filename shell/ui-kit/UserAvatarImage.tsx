import clsx from 'clsx';
import { Image } from 'expo-image';
import { type ReactNode, useState } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';

import type { UserAvatarDisplay } from './avatar';
import { createCachedRemoteImageSource, REMOTE_IMAGE_CACHE_POLICY, REMOTE_IMAGE_TRANSITION_MS } from './remoteImages';

interface UserAvatarImageProps {
  avatar: UserAvatarDisplay;
  size: number;
  className?: string;
  style?: StyleProp<ViewStyle>;
  initialClassName?: string;
  /** Drawn over the picture. */
  children?: ReactNode;
}

export function UserAvatarImage({ avatar, size, className, style, initialClassName, children }: UserAvatarImageProps) {
  const [attempt, setAttempt] = useState({ imageUri: avatar.imageUri, failed: false });
  // Each new address gets its own try.
  if (attempt.imageUri !== avatar.imageUri) setAttempt({ imageUri: avatar.imageUri, failed: false });
  const source = attempt.failed ? undefined : createCachedRemoteImageSource(avatar.imageUri);
  return (
    <View
      className={clsx('items-center justify-center overflow-hidden', className)}
      style={[
        { width: size, height: size, borderRadius: size / 2 },
        { backgroundColor: source ? 'transparent' : avatar.backgroundColor },
        style,
      ]}
    >
      {source ? (
        <Image
          accessibilityLabel=""
          source={source}
          contentFit="cover"
          cachePolicy={REMOTE_IMAGE_CACHE_POLICY}
          recyclingKey={source.uri}
          transition={REMOTE_IMAGE_TRANSITION_MS}
          onError={() => setAttempt({ imageUri: avatar.imageUri, failed: true })}
          style={StyleSheet.absoluteFill}
        />
      ) : (
        <Text className={clsx('font-bold text-white', initialClassName)} style={{ fontSize: size * 0.36 }}>
          {avatar.initial}
        </Text>
      )}
      {children}
    </View>
  );
}
