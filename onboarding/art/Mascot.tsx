import { Image } from 'expo-image';

export const Mascot = ({ size }: { size: number }) => (
  <Image
    source={require('@/src/assets/splash-icon.png')}
    alt="Velta"
    accessibilityLabel="Velta"
    contentFit="contain"
    style={{ width: size, height: size }}
  />
);
