import { useEffect } from 'react';
import { Animated, AppState } from 'react-native';
import { type KeyboardAnimationContext, useKeyboardContext } from 'react-native-keyboard-controller';

import { keyboard } from '@/platform/keyboard';

const CHECK_DELAY_MS = 350;

/** The library publishes the height as the product of the value that moves and -1, which can't be set itself. */
function resetHeight(height: KeyboardAnimationContext['animated']['height'] | Animated.Value) {
  const moving = 'setValue' in height ? height : (height as unknown as { _a?: Animated.Value })._a;
  moving?.setValue(0);
}

/** Screens follow the keyboard. One that vanished unseen, as in the background, must not leave them lifted. */
export function KeyboardStickyRecovery() {
  const { animated, reanimated } = useKeyboardContext();

  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const scheduleCheck = () => {
      clearTimeout(timer);
      timer = setTimeout(() => {
        if (keyboard.isVisible()) return;
        resetHeight(animated.height);
        animated.progress.setValue(0);
        reanimated.height.set(0);
        reanimated.progress.set(0);
      }, CHECK_DELAY_MS);
    };
    const stopListening = keyboard.onHide(scheduleCheck);
    const appState = AppState.addEventListener('change', (state) => {
      if (state === 'active') scheduleCheck();
    });
    return () => {
      clearTimeout(timer);
      stopListening();
      appState.remove();
    };
  }, [animated, reanimated]);

  return null;
}
