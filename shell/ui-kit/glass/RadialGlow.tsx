import { useId } from 'react';
import { StyleSheet } from 'react-native';
import Svg, { Defs, RadialGradient, Rect, Stop } from 'react-native-svg';

interface RadialGlowProps {
  /** Centre and radius, as percentages of the parent. */
  cx: string;
  cy: string;
  r: string;
  color: string;
  /** At the centre. */
  opacity: number;
}

/** A spot of colour that fades out over its parent. */
export function RadialGlow({ cx, cy, r, color, opacity }: RadialGlowProps) {
  // In the browser all drawings share their ids, those of covered screens too.
  const id = useId();
  return (
    <Svg width="100%" height="100%" style={StyleSheet.absoluteFill} aria-hidden>
      <Defs>
        <RadialGradient id={id} cx={cx} cy={cy} fx={cx} fy={cy} r={r}>
          <Stop offset={0} stopColor={color} stopOpacity={opacity} />
          <Stop offset={1} stopColor={color} stopOpacity={0} />
        </RadialGradient>
      </Defs>
      <Rect width="100%" height="100%" fill={`url(#${id})`} />
    </Svg>
  );
}
