import { View } from 'react-native';
import Svg, { Polyline } from 'react-native-svg';

import type { BackTestChartPoint } from './backTests';

const MARGIN = 4;

/** The points are spaced evenly, whatever their times. */
function linePoints(points: BackTestChartPoint[], width: number, height: number) {
  const values = points.map(({ y }) => y);
  const least = Math.min(...values);
  const range = Math.max(...values) - least || 1;
  const placed = values.map((value, index) => [
    (index / (values.length - 1)) * width,
    height - ((value - least) / range) * (height - 2 * MARGIN) - MARGIN,
  ]);
  return placed.join(' ');
}

interface NativeBackTestChartProps {
  points: BackTestChartPoint[];
  width?: number;
  height?: number;
}

export function NativeBackTestChart({ points, width = 320, height = 180 }: NativeBackTestChartProps) {
  return (
    <View className="h-[180px] overflow-hidden rounded-md bg-page">
      {points.length > 1 && (
        <Svg width={width} height={height} aria-hidden>
          <Polyline
            testID="back-test-line"
            points={linePoints(points, width, height)}
            fill="none"
            stroke="#7256FF"
            strokeWidth={2}
            strokeLinejoin="round"
          />
        </Svg>
      )}
    </View>
  );
}
