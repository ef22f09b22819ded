import AsyncStorage from '@react-native-async-storage/async-storage';
import { createContext, use } from 'react';
import { useColorScheme } from 'react-native';
import { create } from 'zustand';

import { THEME_MODE_KEY } from '@/session/storage/storageKeys';

export type ThemeMode = 'system' | 'light' | 'dark';
type ResolvedTheme = 'light' | 'dark';

/** The app is drawn light, whatever the system or an older choice says. Dark variants wait for this switch. */
export const THEME_LIGHT_ONLY: boolean = true;

const NEXT_MODE: Record<ThemeMode, ThemeMode> = { system: 'light', light: 'dark', dark: 'system' };

const isThemeMode = (value: unknown): value is ThemeMode =>
  typeof value === 'string' && Object.hasOwn(NEXT_MODE, value);

export function resolveTheme(mode: ThemeMode, systemScheme: unknown, lightOnly = THEME_LIGHT_ONLY): ResolvedTheme {
  if (lightOnly) return 'light';
  if (mode !== 'system') return mode;
  return systemScheme === 'dark' ? 'dark' : 'light';
}

interface ThemeState {
  mode: ThemeMode;
  hydrated: boolean;
  hydrate: () => Promise<void>;
  setMode: (mode: ThemeMode) => Promise<void>;
  cycleMode: () => Promise<void>;
}

async function readStoredMode(): Promise<ThemeMode> {
  try {
    const stored = await AsyncStorage.getItem(THEME_MODE_KEY);
    return isThemeMode(stored) ? stored : 'system';
  } catch {
    return 'system';
  }
}

export const useThemeStore = create<ThemeState>()((set, get) => ({
  mode: THEME_LIGHT_ONLY ? 'light' : 'system',
  hydrated: false,
  hydrate: async () => set({ mode: THEME_LIGHT_ONLY ? 'light' : await readStoredMode(), hydrated: true }),
  setMode: async (wanted) => {
    const mode = THEME_LIGHT_ONLY ? 'light' : wanted;
    // Written first: a choice that could not be kept is never shown.
    await AsyncStorage.setItem(THEME_MODE_KEY, mode);
    set({ mode });
  },
  cycleMode: () => get().setMode(NEXT_MODE[get().mode]),
}));

/** The scheme of the system alone; a stored mode does not change it. */
export const useAppColorScheme = (): ResolvedTheme => resolveTheme('system', useColorScheme());

export const useIsDarkMode = () => useAppColorScheme() === 'dark';

export interface ThemeContextValue {
  mode: ThemeMode;
  resolvedTheme: ResolvedTheme;
  isDark: boolean;
  setMode: (mode: ThemeMode) => Promise<void>;
  cycleMode: () => Promise<void>;
}

export const ThemeContext = createContext<ThemeContextValue | null>(null);

export function useTheme(): ThemeContextValue {
  const theme = use(ThemeContext);
  if (!theme) throw new Error('useTheme must be used within ThemeContextProvider');
  return theme;
}
