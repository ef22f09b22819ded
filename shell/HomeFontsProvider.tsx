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
import { type FontSource, loadAsync } from 'expo-font';
import { type ReactNode, useEffect, useState } from 'react';

/** Text styles name the faces like this. */
const FACES: Record<string, FontSource> = {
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
  NotoSerifSC_300Light,
  NotoSerifTC_300Light,
};

/** Each face by itself: one that can't be loaded costs its text the look, not the person the app. */
async function loadFace(name: string, source: FontSource) {
  try {
    await loadAsync({ [name]: source });
  } catch (error) {
    console.warn(`[fonts] ${name} failed`, error);
  }
}

/** Draws nothing while a face is still on its way, so that no text jumps. */
export function HomeFontsProvider({ children }: { children: ReactNode }) {
  const [settled, setSettled] = useState(false);
  useEffect(() => {
    void Promise.all(Object.entries(FACES).map(([name, source]) => loadFace(name, source))).then(() =>
      setSettled(true),
    );
  }, []);
  return settled ? children : null;
}
