import AsyncStorage from '@react-native-async-storage/async-storage';
import { create } from 'zustand';

import { TOOL_PROCESS_EXPANDED_KEY } from '@/session/storage/storageKeys';

type ExpandedFlags = Record<string, boolean>;

interface ToolProcessExpandState {
  /** By the key of a thinking card or of one of its steps. */
  expanded: ExpandedFlags;
  hydrated: boolean;
  hydrate: () => Promise<void>;
  setExpanded: (key: string, expanded: boolean) => Promise<void>;
}

async function readFlags(): Promise<ExpandedFlags> {
  try {
    const stored: unknown = JSON.parse((await AsyncStorage.getItem(TOOL_PROCESS_EXPANDED_KEY)) ?? '{}');
    const isFlag = (entry: [string, unknown]): entry is [string, boolean] => typeof entry[1] === 'boolean';
    return Object.fromEntries(Object.entries(stored ?? {}).filter(isFlag));
  } catch {
    return {};
  }
}

const KEPT_FLAGS = 500;

/** With this flag as the newest. The oldest go: each answer brings keys of its own. */
function withFlag(flags: ExpandedFlags, key: string, expanded: boolean): ExpandedFlags {
  const { [key]: _, ...others } = flags;
  return Object.fromEntries([...Object.entries(others), [key, expanded]].slice(-KEPT_FLAGS));
}

async function writeFlags(flags: ExpandedFlags) {
  try {
    await AsyncStorage.setItem(TOOL_PROCESS_EXPANDED_KEY, JSON.stringify(flags));
  } catch {}
}

/** Which thinking cards and steps stand open, remembered on the device. */
export const useToolProcessExpandStore = create<ToolProcessExpandState>()((set, get) => {
  let reading: Promise<void> | undefined;

  async function mergeStored() {
    const stored = await readFlags();
    const toggled = get().expanded;
    const merged = Object.entries({ ...stored, ...toggled }).slice(-KEPT_FLAGS);
    set({ expanded: Object.fromEntries(merged), hydrated: true });
    reading = undefined;
    if (Object.keys(toggled).length > 0) await writeFlags(get().expanded);
  }

  return {
    expanded: {},
    hydrated: false,
    hydrate: () => (reading ??= mergeStored()),
    setExpanded: async (key, expanded) => {
      set((state) => ({ expanded: withFlag(state.expanded, key, expanded) }));
      // Before the stored flags are known, a write would lose them.
      await (get().hydrated ? writeFlags(get().expanded) : get().hydrate());
    },
  };
});
