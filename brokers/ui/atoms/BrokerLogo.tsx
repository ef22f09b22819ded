import { Image } from 'expo-image';
import { View } from 'react-native';

import { LineIcon } from '@/shell/ui-kit/icons';
import { createCachedRemoteImageSource, REMOTE_IMAGE_CACHE_POLICY } from '@/shell/ui-kit/remoteImages';

import { brokerLogoUrl, type LinkableBroker } from '../../core/brokers';

const FLASK = 'M9 3h6M10 3v6.5L4.6 18.7A1.5 1.5 0 0 0 5.9 21h12.2a1.5 1.5 0 0 0 1.3-2.3L14 9.5V3M7 15h10';

export const brokerLogoSource = (broker: string, url?: string) =>
  broker === 'paper' ? undefined : createCachedRemoteImageSource(brokerLogoUrl(broker, url));

interface BrokerLogoProps {
  /** A broker's id, or "paper". */
  broker: string;
  size?: number;
  radius?: number;
  url?: string;
}

export function BrokerLogo({ broker, size = 28, radius, url }: BrokerLogoProps) {
  const source = brokerLogoSource(broker, url);
  const square = { width: size, height: size, borderRadius: radius ?? Math.round(size * 0.28) };
  if (!source) {
    return (
      <View className="items-center justify-center" style={[square, { backgroundColor: '#E2EBF9' }]}>
        <LineIcon d={FLASK} size={size * 0.55} color="#6389BA" strokeWidth={2} />
      </View>
    );
  }
  return (
    <Image
      accessibilityLabel=""
      source={source}
      contentFit="cover"
      cachePolicy={REMOTE_IMAGE_CACHE_POLICY}
      style={[square, { backgroundColor: '#FFFFFF' }]}
    />
  );
}

interface LogoStackProps {
  brokers: readonly Pick<LinkableBroker, 'id' | 'logoUrl'>[];
  size?: number;
  ring?: string;
}

/** Round logos, each lying over the next. */
export const LogoStack = ({ brokers, size = 16, ring = '#FFFFFF' }: LogoStackProps) => (
  <View className="flex-row items-center">
    {brokers.map(({ id, logoUrl }, position) => (
      <View
        key={id}
        className="rounded-full"
        style={{
          borderWidth: 1.5,
          borderColor: ring,
          backgroundColor: ring,
          marginLeft: position === 0 ? 0 : -Math.round(size * 0.3),
          zIndex: brokers.length - position,
        }}
      >
        <BrokerLogo broker={id} url={logoUrl} size={size} radius={size / 2} />
      </View>
    ))}
  </View>
);
