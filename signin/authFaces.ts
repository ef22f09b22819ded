import { Inter_400Regular } from '@expo-google-fonts/inter/400Regular';
import { Inter_500Medium } from '@expo-google-fonts/inter/500Medium';
import { Inter_600SemiBold } from '@expo-google-fonts/inter/600SemiBold';
import { PlayfairDisplay_400Regular } from '@expo-google-fonts/playfair-display/400Regular';
import { PlayfairDisplay_500Medium } from '@expo-google-fonts/playfair-display/500Medium';
import { SourceSerif4_500Medium } from '@expo-google-fonts/source-serif-4/500Medium';

import { AUTH_FONT } from './tokens';

export const AUTH_FACES = {
  [AUTH_FONT.sans]: Inter_400Regular,
  [AUTH_FONT.sansMedium]: Inter_500Medium,
  [AUTH_FONT.sansSemibold]: Inter_600SemiBold,
  [AUTH_FONT.inputSerif]: SourceSerif4_500Medium,
  [AUTH_FONT.displaySerif]: PlayfairDisplay_500Medium,
  [AUTH_FONT.displaySerifRegular]: PlayfairDisplay_400Regular,
};
