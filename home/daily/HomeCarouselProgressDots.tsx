import { type StyleProp, View, type ViewStyle } from 'react-native';
import Animated, { Easing, useAnimatedStyle, withTiming } from 'react-native-reanimated';

export const DOT_HEIGHT = 5;

const ACTIVE_WIDTH = 18;
const INACTIVE_OPACITY = 0.42;
const EASING = Easing.bezier(0.16, 1, 0.3, 1);

interface ProgressDotsProps {
  count: number;
  activeIndex: number;
  inactiveColor: string;
  activeColor: string;
  activeShadowColor?: string;
  gap?: number;
  style?: StyleProp<ViewStyle>;
}

function Dot({ active, color, glow }: { active: boolean; color: string; glow?: string }) {
  const motion = useAnimatedStyle(() => ({
    width: withTiming(active ? ACTIVE_WIDTH : DOT_HEIGHT, { duration: 220, easing: EASING }),
    opacity: withTiming(active ? 1 : INACTIVE_OPACITY, { duration: 200, easing: EASING }),
  }));
  const boxShadow = active && glow ? `0 0 12px ${glow}` : undefined;
  return (
    <Animated.View style={[{ height: DOT_HEIGHT, borderRadius: 999, backgroundColor: color, boxShadow }, motion]} />
  );
}

export function HomeCarouselProgressDots(props: ProgressDotsProps) {
  const { count, activeIndex, inactiveColor, activeColor, activeShadowColor, gap = 6, style } = props;
  return (
    <View aria-hidden className="flex-row items-center justify-center" style={[{ gap }, style]}>
      {Array.from({ length: count }, (_, index) => (
        <Dot
          key={index}
          active={index === activeIndex}
          color={index === activeIndex ? activeColor : inactiveColor}
          glow={activeShadowColor}
        />
      ))}
    </View>
  );
}
