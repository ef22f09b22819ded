import { create } from 'zustand';

import { keyboard } from '@/platform/keyboard';

const useKeyboardStore = create<{ height: number }>()((set) => {
  keyboard.onMove((height) => set({ height }));
  return { height: keyboard.height() };
});

/** What the open keyboard covers of the window, which never makes room for it. */
export const useKeyboardHeight = () => useKeyboardStore((state) => state.height);
