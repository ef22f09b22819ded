import { StyleSheet } from 'react-native';

import type { FadedViewProps } from './maskedView';

export function FadedView({ colors, locations, style, children }: FadedViewProps) {
  const stops = colors.map((color, index) => `${String(color)} ${(locations[index] ?? 1) * 100}%`);
  const { width, height } = StyleSheet.flatten(style) ?? {};
  return (
    <div
      style={{
        width: width as number,
        height: height as number,
        maskImage: `linear-gradient(to bottom, ${stops.join(', ')})`,
      }}
    >
      {children}
    </div>
  );
}
