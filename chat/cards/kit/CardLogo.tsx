import { Image, type ImageContentFit } from 'expo-image';
import { StyleSheet } from 'react-native';

import { LOGO_PLACEHOLDER_URL } from '../cardSettings';

interface CardLogoProps {
  address?: string;
  /** Kept by the card, since the picture goes while a skeleton shows. */
  failed: boolean;
  onError: () => void;
  contentFit?: ImageContentFit;
}

/** The logo of an instrument, filling its box. The name stands beside it, so screen readers pass over it. */
export function CardLogo({ address, failed, onError, contentFit = 'cover' }: CardLogoProps) {
  const uri = (!failed && address) || LOGO_PLACEHOLDER_URL;
  if (!uri) return null;
  return (
    <Image
      source={{ uri }}
      accessibilityLabel=""
      contentFit={contentFit}
      onError={onError}
      style={StyleSheet.absoluteFill}
    />
  );
}

/** The same fallback for an image element of a web page. A placeholder that fails is not replaced again. */
export function handleLogoImgError({
  currentTarget: image,
}: {
  currentTarget: Pick<HTMLImageElement, 'dataset' | 'src'>;
}) {
  if (image.dataset.fallbackApplied === 'true') return;
  image.dataset.fallbackApplied = 'true';
  image.src = LOGO_PLACEHOLDER_URL;
}
