import { useFocusEffect } from 'expo-router';

import { keyboard } from '@/platform/keyboard';

const dismissOnBlur = () => () => keyboard.dismiss();

/** The keyboard does not outlive the screen for which it was opened. */
export const useDismissKeyboardOnScreenBlur = () => useFocusEffect(dismissOnBlur);
