import { type ReactNode, useEffect } from 'react';
import { useColorScheme } from 'react-native';
import { Uniwind } from 'uniwind';

import { resolveTheme, THEME_LIGHT_ONLY, ThemeContext, useThemeStore } from '@/shell/ui-kit/theme';

export { useTheme } from '@/shell/ui-kit/theme';

export function ThemeContextProvider({ children }: { children: ReactNode }) {
  const mode = useThemeStore((state) => state.mode);
  const setMode = useThemeStore((state) => state.setMode);
  const cycleMode = useThemeStore((state) => state.cycleMode);
  const resolvedTheme = resolveTheme(mode, useColorScheme());

  useEffect(() => {
    Uniwind.setTheme(THEME_LIGHT_ONLY ? 'light' : mode);
  }, [mode]);

  return (
    <ThemeContext value={{ mode, resolvedTheme, isDark: resolvedTheme === 'dark', setMode, cycleMode }}>
      {children}
    </ThemeContext>
  );
}
