import { Geist_400Regular } from '@expo-google-fonts/geist/400Regular';
import { Geist_400Regular_Italic } from '@expo-google-fonts/geist/400Regular_Italic';
import { Geist_500Medium } from '@expo-google-fonts/geist/500Medium';
import { Geist_600SemiBold } from '@expo-google-fonts/geist/600SemiBold';
import { Geist_600SemiBold_Italic } from '@expo-google-fonts/geist/600SemiBold_Italic';
import { Geist_700Bold } from '@expo-google-fonts/geist/700Bold';
import { Geist_800ExtraBold } from '@expo-google-fonts/geist/800ExtraBold';
import { InstrumentSerif_400Regular } from '@expo-google-fonts/instrument-serif/400Regular';
import { NotoSerifSC_300Light } from '@expo-google-fonts/noto-serif-sc/300Light';
import { NotoSerifTC_300Light } from '@expo-google-fonts/noto-serif-tc/300Light';
import { PlayfairDisplay_400Regular } from '@expo-google-fonts/playfair-display/400Regular';
import { PlayfairDisplay_500Medium } from '@expo-google-fonts/playfair-display/500Medium';

/** Text styles name the faces like this. */
export const HOME_FACES = {
  // By far the largest: the sooner they begin, the sooner the app opens.
  NotoSerifSC_300Light,
  NotoSerifTC_300Light,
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
