export const SCREEN = { width: 390, height: 844 };
export const INSETS = { top: 24, bottom: 24, left: 0, right: 0 };
export const KEYBOARD_HEIGHT = 300;
