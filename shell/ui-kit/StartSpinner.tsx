import { ActivityIndicator, View } from 'react-native';

import { useAppColorScheme } from './theme';

const COLORS = {
  light: { background: '#ffffff', indicator: '#6A00E1' },
  dark: { background: '#0c0c0e', indicator: '#c4a6ff' },
};

/** Fills the screen until the saved settings and the sign-in are known. */
export function StartSpinner() {
  const { background, indicator } = COLORS[useAppColorScheme()];
  return (
    <View className="flex-1 items-center justify-center" style={{ backgroundColor: background }}>
      <ActivityIndicator size="large" color={indicator} />
    </View>
  );
}
