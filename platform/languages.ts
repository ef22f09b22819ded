import type { Locale } from 'expo-localization';

type Language = Pick<Locale, 'languageTag'> & Partial<Pick<Locale, 'languageCode' | 'regionCode'>>;

/** The languages that the person has chosen on the device, the favourite first. */
export function preferredLanguages(): Language[] {
  // Loaded here: it needs the app's runtime, which much of the code that reads texts can do without.
  const { getLocales } = require('expo-localization') as typeof import('expo-localization');
  return getLocales();
}
