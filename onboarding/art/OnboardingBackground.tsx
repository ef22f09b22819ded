import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import Svg, { Defs, RadialGradient, Rect, Stop } from 'react-native-svg';

import { absoluteFillObject } from '@/service/utils/absoluteFillObject';

/** Centres are shares of the window's width and height, radii of its larger side. */
const GLOWS = [
  { id: 'onboardingCoolGlow', color: '#759DFF', opacity: 0.26, x: 0.94, y: 0.04, radius: 0.38 },
  { id: 'onboardingWarmGlow', color: '#FFDB89', opacity: 0.42, x: 0.16, y: -0.08, radius: 0.34 },
];

export function OnboardingBackground() {
  const { width, height } = useWindowDimensions();
  return (
    <View aria-hidden style={styles.page}>
      <LinearGradient
        colors={['rgba(255,255,255,0.98)', 'rgba(246,248,252,0.86)', 'rgba(255,255,255,0.94)']}
        locations={[0, 0.58, 1]}
        start={{ x: 0.05, y: 0 }}
        end={{ x: 0.95, y: 1 }}
        style={absoluteFillObject}
      />
      <Svg width={width} height={height} style={absoluteFillObject}>
        <Defs>
          {GLOWS.map(({ id, color, opacity, x, y, radius }) => (
            <RadialGradient
              key={id}
              id={id}
              gradientUnits="userSpaceOnUse"
              cx={x * width}
              cy={y * height}
              r={radius * Math.max(width, height)}
            >
              <Stop offset={0} stopColor={color} stopOpacity={opacity} />
              <Stop offset={1} stopColor={color} stopOpacity={0} />
            </RadialGradient>
          ))}
        </Defs>
        {GLOWS.map(({ id }) => (
          <Rect key={id} width={width} height={height} fill={`url(#${id})`} />
        ))}
      </Svg>
      <LinearGradient
        colors={['rgba(45,107,255,0.08)', 'rgba(45,107,255,0)', 'rgba(21,156,88,0.06)', 'rgba(21,156,88,0)']}
        locations={[0, 0.34, 0.72, 1]}
        start={{ x: 0, y: 0.08 }}
        end={{ x: 1, y: 0.92 }}
        style={absoluteFillObject}
      />
      <LinearGradient
        colors={['rgba(255,255,255,0.68)', 'rgba(255,255,255,0.02)']}
        locations={[0, 0.42]}
        style={absoluteFillObject}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { ...absoluteFillObject, overflow: 'hidden', backgroundColor: '#FAFAFA', pointerEvents: 'none' },
});
