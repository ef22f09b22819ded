import { StyleSheet, Text, View } from 'react-native';

import { Pulse } from '../../kit/Pulse';
import { CHART_HEIGHT } from '../stylingKit';
import { ChartFrame } from './chartParts';

const LEGEND_WIDTHS = [44, 56, 38];
const RULES = [0, 1, 2, 3];
const BAR_HEIGHTS = [42, 58, 50, 72, 64, 86, 78];

export function ChartSkeleton({ label }: { label: string }) {
  return (
    <ChartFrame aria-label={label} aria-busy>
      <Pulse from={0.75} to={1} periodMs={1800}>
        <View className="h-5 justify-center">
          <View className="h-3.5 w-32 rounded-full bg-line" />
        </View>
        <View className="my-2 h-6 flex-row items-center gap-3">
          {LEGEND_WIDTHS.map((width) => (
            <View key={width} className="flex-row items-center gap-1.5">
              <View className="size-2 rounded-[2px] bg-line" />
              <View className="h-2 rounded-full bg-line" style={{ width }} />
            </View>
          ))}
        </View>
        <View className="flex-row items-end justify-evenly" style={{ height: CHART_HEIGHT }}>
          <View className="absolute inset-0 justify-between">
            {RULES.map((rule) => (
              <View key={rule} className="bg-line" style={{ height: StyleSheet.hairlineWidth }} />
            ))}
          </View>
          {BAR_HEIGHTS.map((height) => (
            <View key={height} className="w-[9%] rounded-t-[5px] bg-chart-accent/8" style={{ height: `${height}%` }} />
          ))}
        </View>
      </Pulse>
      <Text className="mt-2 text-[12px] leading-4 font-semibold text-chart-faint">{label}</Text>
    </ChartFrame>
  );
}
