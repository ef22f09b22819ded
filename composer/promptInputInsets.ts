import { useState, useSyncExternalStore } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { keyboard } from '@/platform/keyboard';
import { clamp } from '@/service/utils/clamp';
import { getPromptInputBottomPadding } from '@/shell/ui-kit/splitLayout';

/** Gesture areas that drag the keyboard find the composer's field by this id. */
export const CHAT_INPUT_NATIVE_ID = 'chat-input';

/** What the floating composer covers of a screen, until it has been measured. */
export const PROMPT_INPUT_OVERLAY_INSET = { homeHero: 222, chatHero: 154, chatReply: 154 } as const;
type PromptInputOverlayKind = keyof typeof PROMPT_INPUT_OVERLAY_INSET;

const MOST_OF_BOTTOM_INSET = 12;
/** Left of the bottom padding above an open keyboard. */
const STICKY_GAP = 6;
/** Anything lower is a bar of the system, not a keyboard. */
const LOWEST_KEYBOARD = 120;
const HEIGHT_TOLERANCE = 1;

export const getPromptInputOverlayInset = (kind: PromptInputOverlayKind, bottomInset: number) =>
  PROMPT_INPUT_OVERLAY_INSET[kind] + clamp(bottomInset, 0, MOST_OF_BOTTOM_INSET);

/** The height of the floating composer, guessed until it is measured. A difference that nobody sees redraws nothing. */
export function usePromptInputHeight(kind: PromptInputOverlayKind) {
  const { bottom } = useSafeAreaInsets();
  const [height, setHeight] = useState(() => getPromptInputOverlayInset(kind, bottom));
  const onMeasuredHeight = (measured: number) =>
    setHeight((current) => (Math.abs(measured - current) > HEIGHT_TOLERANCE ? measured : current));
  return [height, onMeasuredHeight] as const;
}

/** The padding under the composer keeps clear of the navigation bar, which an open keyboard covers anyway. */
export const getPromptInputKeyboardStickyOffset = (bottomInset: number) => ({
  closed: 0,
  opened: Math.max(getPromptInputBottomPadding(bottomInset) - STICKY_GAP, 0),
});

function subscribeToKeyboard(listener: () => void) {
  const stops = [keyboard.onShow(listener), keyboard.onHide(listener)];
  return () => stops.forEach((stop) => stop());
}

export function useSoftKeyboardStickyOffset(offset: number): number {
  const height = useSyncExternalStore(subscribeToKeyboard, keyboard.height);
  return height >= LOWEST_KEYBOARD ? offset : 0;
}
