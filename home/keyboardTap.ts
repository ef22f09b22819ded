import { keyboard } from '@/platform/keyboard';

let visible = keyboard.isVisible();

keyboard.onMove((height) => (visible = height > 0));
keyboard.onShow(() => (visible = true));
keyboard.onHide(() => (visible = false));

export const isKeyboardVisible = () => visible;

/** With the keyboard up, a tap on a card only closes it: on true, the tap is used up. */
export function consumeTapToDismissKeyboard(): boolean {
  if (!visible) return false;
  visible = false;
  keyboard.dismiss();
  return true;
}
