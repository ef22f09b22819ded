import type { TextStyle } from 'react-native';

import { homeCardSongtiTextStyle } from '@/home/typography';
import type { AppLocale } from '@/i18n/appLocale';

export const VELTA_PRO_SERIF_FONT = 'PlayfairDisplay_500Medium';

export const veltaProTitleTextStyle = (locale: AppLocale): TextStyle =>
  homeCardSongtiTextStyle(locale) ?? { fontFamily: VELTA_PRO_SERIF_FONT };

export const SANS = {
  regular: 'Geist_400Regular',
  semibold: 'Geist_600SemiBold',
  bold: 'Geist_700Bold',
  extrabold: 'Geist_800ExtraBold',
} as const;

export const CARD_RADIUS = 28;

/** On the dark card. */
export const INK = '#f5f7fa';
export const INK_SOFT = 'rgba(226,231,240,0.72)';
export const INK_MUTE = 'rgba(226,231,240,0.54)';
/** On its light plates. */
export const INK_DARK = '#0b0c10';
export const ERROR = '#D15C52';
export const ERROR_BORDER = 'rgba(209,92,82,0.7)';

export const white = (opacity: number) => `rgba(255,255,255,${opacity})`;
