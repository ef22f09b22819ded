import { Geist_400Regular } from '@expo-google-fonts/geist/400Regular';
import { Geist_400Regular_Italic } from '@expo-google-fonts/geist/400Regular_Italic';
import { Geist_500Medium } from '@expo-google-fonts/geist/500Medium';
import { Geist_600SemiBold } from '@expo-google-fonts/geist/600SemiBold';
import { Geist_600SemiBold_Italic } from '@expo-google-fonts/geist/600SemiBold_Italic';
import { Geist_700Bold } from '@expo-google-fonts/geist/700Bold';
import { Geist_800ExtraBold } from '@expo-google-fonts/geist/800ExtraBold';
import { InstrumentSerif_400Regular } from '@expo-google-fonts/instrument-serif/400Regular';
import { PlayfairDisplay_400Regular } from '@expo-google-fonts/playfair-display/400Regular';
import { PlayfairDisplay_500Medium } from '@expo-google-fonts/playfair-display/500Medium';

import { type FontSource, loadFont, loadLargeFont } from '@/platform/fonts';

// Cut down by scripts/subsetFonts.mjs, and still by far the largest: the sooner they begin, the sooner the app opens.
const CHINESE_FACES = {
  NotoSerifSC_300Light: require('@/src/assets/fonts/NotoSerifSC_300Light.ttf') as number,
  NotoSerifTC_300Light: require('@/src/assets/fonts/NotoSerifTC_300Light.ttf') as number,
};

/** Text styles name the faces like this. */
export const HOME_FACES = {
  ...CHINESE_FACES,
  InstrumentSerif_400Regular,
  PlayfairDisplay_400Regular,
  PlayfairDisplay_500Medium,
  Geist_400Regular,
  Geist_400Regular_Italic,
  Geist_500Medium,
  Geist_600SemiBold,
  Geist_600SemiBold_Italic,
  Geist_700Bold,
  Geist_800ExtraBold,
};

export const loadFace = (name: string, source: FontSource) =>
  name in CHINESE_FACES ? loadLargeFont(name, source) : loadFont(name, source);
