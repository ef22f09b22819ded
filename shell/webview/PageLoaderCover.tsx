import { StyleSheet, View } from 'react-native';

import { DarizidThinkingLoader } from '@/shell/ui-kit/DarizidThinkingLoader';

/** Lies over a web page that is on its way. */
export function PageLoaderCover({ takesTouches = false }: { takesTouches?: boolean }) {
  return (
    <View
      role="progressbar"
      aria-label="Loading"
      className="items-center justify-center bg-white/80"
      style={[StyleSheet.absoluteFill, { pointerEvents: takesTouches ? 'auto' : 'none' }]}
    >
      <DarizidThinkingLoader size={92} />
    </View>
  );
}
