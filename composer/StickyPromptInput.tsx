import type { ViewStyle } from 'react-native';
import { KeyboardStickyView } from 'react-native-keyboard-controller';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import {
  getPromptInputKeyboardStickyOffset,
  PromptInputDock,
  type PromptInputDockProps,
  useSoftKeyboardStickyOffset,
} from './PromptInputDock';

export * from './PromptInputDock';

const VISIBLE = { opacity: 1 };
// In the browser, parts of an untouchable view can take touches again unless they are hidden too.
const HIDDEN = { opacity: 0, visibility: 'hidden' } as ViewStyle;

interface StickyPromptInputProps extends PromptInputDockProps {
  keyboardStickyEnabled?: boolean;
  /** False hides the composer; its text and its dictation stay. */
  overlayVisible?: boolean;
}

/** The composer over the bottom of a screen, riding on the keyboard. */
export function PromptInput({ keyboardStickyEnabled = true, overlayVisible = true, ...dock }: StickyPromptInputProps) {
  const { closed, opened } = getPromptInputKeyboardStickyOffset(useSafeAreaInsets().bottom);
  return (
    <KeyboardStickyView
      enabled={keyboardStickyEnabled && overlayVisible}
      offset={{ closed, opened: useSoftKeyboardStickyOffset(opened) }}
      pointerEvents={overlayVisible ? 'box-none' : 'none'}
      style={[{ position: 'absolute', left: 0, right: 0, bottom: 0, zIndex: 20 }, overlayVisible ? VISIBLE : HIDDEN]}
    >
      <PromptInputDock {...dock} />
    </KeyboardStickyView>
  );
}
