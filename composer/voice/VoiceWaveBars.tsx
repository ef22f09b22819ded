import { use, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  type SharedValue,
  useAnimatedStyle,
  useFrameCallback,
  useSharedValue,
} from 'react-native-reanimated';

import { ThemeContext } from '@/shell/ui-kit/theme';

import { computeVoiceWaveBarHeights, createIdleVoiceBarHeights, VOICE_WAVE_MIN_BAR_HEIGHT } from './voiceLevel';

interface VoiceWaveBarsProps {
  active: boolean;
  amplitude: SharedValue<number>;
  phase: SharedValue<number>;
  barCount: number;
}

function WaveBar({ heights, index }: { heights: SharedValue<number[]>; index: number }) {
  const isDark = use(ThemeContext)?.isDark ?? false;
  const height = useAnimatedStyle(() => ({ height: heights.get()[index] ?? VOICE_WAVE_MIN_BAR_HEIGHT }));
  return <Animated.View style={[waveBarStyle(isDark), height]} />;
}

/** The render loop moves the bars; nothing is drawn again while somebody speaks. */
export function VoiceWaveBars({ active, amplitude, phase, barCount }: VoiceWaveBarsProps) {
  const heights = useSharedValue(createIdleVoiceBarHeights(barCount));
  const loop = useFrameCallback(() => {
    heights.set(computeVoiceWaveBarHeights(amplitude.get(), phase.get(), barCount));
  }, false);
  useEffect(() => loop.setActive(active), [active, loop]);

  return (
    <View style={waveRowStyle}>
      {Array.from({ length: barCount }, (_, index) => (
        <WaveBar key={index} heights={heights} index={index} />
      ))}
    </View>
  );
}

export const waveBarStyle = (isDark: boolean) => [styles.bar, { backgroundColor: isDark ? '#fafafa' : '#000000' }];

const styles = StyleSheet.create({
  row: { flex: 1, height: 24, flexDirection: 'row', alignItems: 'center', gap: 2.5, overflow: 'hidden' },
  bar: { width: 2.5, borderRadius: 1.25, opacity: 0.85 },
});

export const waveRowStyle = styles.row;
