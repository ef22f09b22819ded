import { memo } from 'react';
import { View } from 'react-native';

import { LottieAnimation } from '@/platform/lottie';
import thinking from '@/src/assets/thinking.json';

/** The app's sign that it is thinking, or that a page is on its way. It plays on while its surroundings are redrawn. */
export const DarizidThinkingLoader = memo(function DarizidThinkingLoader({ size = 42 }: { size?: number }) {
  return (
    <View className="shrink-0 overflow-visible" style={{ width: size, height: size }}>
      <LottieAnimation animation={thinking} size={size} />
    </View>
  );
});
