import { NavigationContext } from 'expo-router/react-navigation';
import { use, useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { AppState } from 'react-native';
import { useSharedValue } from 'react-native-reanimated';

import { createVoiceController, type VoiceInputOptions, type VoiceInputState } from './voiceController';

export type { VoiceInputOptions, VoiceInputState };

/** Dictation for the composer of one screen. It ends when the screen is left, also for one that stays mounted. */
export function useVoiceInputMock(options: VoiceInputOptions): VoiceInputState {
  const amplitude = useSharedValue(0);
  const phase = useSharedValue(0);
  const [controller] = useState(() => createVoiceController({ amplitude, phase }, options));
  const navigation = use(NavigationContext);

  useLayoutEffect(() => controller.setOptions(options), [controller, options]);

  useEffect(() => {
    controller.show();
    const stopFocus = navigation?.addListener('focus', controller.show);
    const stopBlur = navigation?.addListener('blur', controller.leave);
    const appState = AppState.addEventListener('change', (next) => {
      if (next === 'background') controller.goToBackground();
    });
    return () => {
      stopFocus?.();
      stopBlur?.();
      appState.remove();
      controller.leave();
    };
  }, [controller, navigation]);

  return useSyncExternalStore(controller.subscribe, controller.getState);
}
