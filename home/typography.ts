import type { TextStyle } from 'react-native';

import type { AppLocale } from '@/i18n/appLocale';
import { SERIF_FACE } from '@/platform/systemFaces';

/** The Chinese serif faces, named as they are registered. */
export const HOME_CARD_SONGTI = { scLight: 'NotoSerifSC_300Light', tcLight: 'NotoSerifTC_300Light' } as const;

export const isZhCardLocale = (locale: AppLocale) => locale === 'zh-Hans' || locale === 'zh-Hant';

/** Nothing outside the Chinese languages, where each text has a face of its own. */
export function homeCardSongtiTextStyle(locale: AppLocale): TextStyle | undefined {
  if (!isZhCardLocale(locale)) return undefined;
  return { fontFamily: locale === 'zh-Hant' ? HOME_CARD_SONGTI.tcLight : HOME_CARD_SONGTI.scLight };
}

export const homeCardHotTitleZhStyle = (locale: AppLocale): TextStyle => ({
  fontSize: 22,
  lineHeight: 30.36,
  letterSpacing: 0,
  marginBottom: 9,
  ...homeCardSongtiTextStyle(locale),
});

/** Georgia belongs to the system; where it is missing, the system's own serif stands in. */
export const homeCardHotTitleEnStyle = (): TextStyle => ({
  fontFamily: 'Georgia',
  fontWeight: '400',
  fontSize: 22,
  lineHeight: 26,
  letterSpacing: 0,
  marginBottom: 15,
});

/** A headline as it is drawn: Android names its serif in its own way, and cuts off what hangs out of a text's box. */
export const headlineStyle = (locale: AppLocale): TextStyle =>
  isZhCardLocale(locale)
    ? homeCardHotTitleZhStyle(locale)
    : { ...homeCardHotTitleEnStyle(), fontFamily: SERIF_FACE, paddingBottom: 2, marginBottom: 13 };

export const homeCardDailyBodyStyle = (): TextStyle => ({
  fontFamily: 'Geist_600SemiBold',
  fontSize: 14,
  lineHeight: 22.68,
  color: 'rgba(33,40,52,0.68)',
});
