import { create } from 'zustand';

import type { SettingEntry } from '@/service/requestTypes';

interface SettingState {
  settingList: readonly SettingEntry[];
  settingMap: ReadonlyMap<string, string>;
  settled: boolean;
  setSettings: (list: readonly SettingEntry[]) => void;
  markSettled: () => void;
  getSetting: (key: string) => string | undefined;
  clear: () => void;
}

const EMPTY = { settingList: [], settingMap: new Map<string, string>(), settled: false };

/** The text settings that the cards go by. */
export const useSettingStore = create<SettingState>()((set, get) => ({
  ...EMPTY,
  setSettings: (list) =>
    set({ settingList: list, settingMap: new Map(list.map(({ key, value }) => [key, value])), settled: true }),
  markSettled: () => set((state) => (state.settled ? state : { settled: true })),
  getSetting: (key) => get().settingMap.get(key),
  clear: () => set(EMPTY),
}));
