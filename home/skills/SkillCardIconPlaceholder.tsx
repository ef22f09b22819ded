import { Image } from 'expo-image';
import { useEffect, useMemo, useState } from 'react';
import { View } from 'react-native';

import {
  createCachedRemoteImageSource,
  REMOTE_IMAGE_CACHE_POLICY,
  REMOTE_IMAGE_TRANSITION_MS,
} from '@/shell/ui-kit/remoteImages';
import { useIsScreenFocused } from '@/shell/ui-kit/useIsScreenFocused';

import { iconAttemptUri, normalizeRemoteSkillCardIconUri } from './iconAddress';

const RETRY_DELAYS_MS = [700, 1600];

const Placeholder = () => (
  <View testID="skill-icon-placeholder" className="size-4 items-center justify-center rounded-[5px] bg-black/10">
    <View className="size-1.5 rounded-full bg-ink-faint" />
  </View>
);

function RemoteIcon({ address, size }: { address: string; size: number }) {
  const [{ attempt, failed }, setLoad] = useState({ attempt: 0, failed: false });

  useEffect(() => {
    const delay = RETRY_DELAYS_MS[attempt];
    if (!failed || delay === undefined) return;
    const timer = setTimeout(() => setLoad({ attempt: attempt + 1, failed: false }), delay);
    return () => clearTimeout(timer);
  }, [attempt, failed]);

  // Each return to the screen is worth one more try.
  const focused = useIsScreenFocused();
  const [wasFocused, setWasFocused] = useState(focused);
  if (focused !== wasFocused) {
    setWasFocused(focused);
    if (focused && failed) setLoad({ attempt: attempt + 1, failed: false });
  }

  if (failed) return <Placeholder />;
  const uri = iconAttemptUri(address, attempt);
  return (
    <Image
      accessibilityLabel=""
      source={createCachedRemoteImageSource(uri)}
      recyclingKey={uri}
      contentFit="contain"
      cachePolicy={REMOTE_IMAGE_CACHE_POLICY}
      transition={REMOTE_IMAGE_TRANSITION_MS}
      onError={() => setLoad({ attempt, failed: true })}
      style={{ width: size, height: size }}
    />
  );
}

/** The icon of a skill, or a quiet mark where there is none or it does not load. */
export function SkillCardIconPlaceholder({ uri, size = 20 }: { uri?: string | null; size?: number }) {
  const address = useMemo(() => normalizeRemoteSkillCardIconUri(uri), [uri]);
  return address ? <RemoteIcon key={address} address={address} size={size} /> : <Placeholder />;
}
