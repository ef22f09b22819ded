import { Inter_400Regular } from '@expo-google-fonts/inter/400Regular';
import { Inter_500Medium } from '@expo-google-fonts/inter/500Medium';
import { Inter_600SemiBold } from '@expo-google-fonts/inter/600SemiBold';
import { PlayfairDisplay_400Regular } from '@expo-google-fonts/playfair-display/400Regular';
import { PlayfairDisplay_500Medium } from '@expo-google-fonts/playfair-display/500Medium';
import { SourceSerif4_500Medium } from '@expo-google-fonts/source-serif-4/500Medium';
import { useFonts } from 'expo-font';
import type { ReactNode } from 'react';
import { View } from 'react-native';

import { AUTH_FONT } from './tokens';

const FACES = {
  [AUTH_FONT.sans]: Inter_400Regular,
  [AUTH_FONT.sansMedium]: Inter_500Medium,
  [AUTH_FONT.sansSemibold]: Inter_600SemiBold,
  [AUTH_FONT.inputSerif]: SourceSerif4_500Medium,
  [AUTH_FONT.displaySerif]: PlayfairDisplay_500Medium,
  [AUTH_FONT.displaySerifRegular]: PlayfairDisplay_400Regular,
};

/** Whether texts can be drawn. A face that can't be loaded gives way to the system's, it does not lock people out. */
export function useAuthFonts(): boolean {
  const [loaded, failure] = useFonts(FACES);
  return loaded || failure !== null;
}

export function AuthFontsGate({ children }: { children: ReactNode }) {
  return useAuthFonts() ? children : <View className="flex-1 bg-surface" />;
}
