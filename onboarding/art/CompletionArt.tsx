import { StyleSheet, View } from 'react-native';
import Animated, {
  interpolate,
  type SharedValue,
  useAnimatedProps,
  useAnimatedStyle,
  withSpring,
} from 'react-native-reanimated';
import Svg, { Circle, Defs, LinearGradient, Stop } from 'react-native-svg';

import { after, ALWAYS, glide, usePlay } from '../motion';
import { DesignIcon } from './DesignIcon';
import { Mascot } from './Mascot';

const AnimatedCircle = Animated.createAnimatedComponent(Circle);

const WIDTH = 224;
const HEIGHT = 202;
const RING = { cx: WIDTH / 2, cy: HEIGHT / 2, r: 80, fill: 'none' };
const CIRCUMFERENCE = 503;

const TILES = [
  { icon: 'book', left: 14, top: 12, x: 58, y: 51 },
  { icon: 'globe', left: 188, top: 40, x: -63, y: 30 },
  { icon: 'chart', left: 14, top: 160, x: 59, y: -50 },
];

const spring = (stiffness: number) => withSpring(1, { mass: 1, damping: 12, stiffness, reduceMotion: ALWAYS });

const usePopUp = (value: SharedValue<number>, fromScale: number) =>
  useAnimatedStyle(() => ({
    opacity: Math.min(value.get(), 1),
    transform: [{ scale: fromScale + (1 - fromScale) * value.get() }],
  }));

/** What the person has told gathers in the mascot, while a ring closes around it. */
export function CompletionArt({ reducedMotion }: { reducedMotion: boolean }) {
  const drawn = usePlay(() => after(100, glide(1, 1200)), reducedMotion);
  const gathered = usePlay(() => glide(1, 1200), reducedMotion);
  const mascot = usePlay(() => after(260, spring(75)), reducedMotion);
  const badge = usePlay(() => after(1150, spring(110)), reducedMotion);
  const ringDash = useAnimatedProps(() => ({ strokeDashoffset: CIRCUMFERENCE * (1 - drawn.get()) }));
  const mascotMotion = usePopUp(mascot, 0.65);
  const badgeMotion = usePopUp(badge, 0.4);

  return (
    <View style={styles.picture}>
      <Svg width={WIDTH} height={HEIGHT} style={styles.ring} aria-hidden>
        <Defs>
          <LinearGradient id="completionRing" x1="0" y1="0" x2="1" y2="1">
            <Stop offset={0} stopColor="#4060FF" />
            <Stop offset={0.55} stopColor="#8E80F4" />
            <Stop offset={1} stopColor="#F0A9E0" />
          </LinearGradient>
        </Defs>
        <Circle {...RING} stroke="#8E80F4" strokeOpacity={0.12} />
        <AnimatedCircle
          {...RING}
          transform={`rotate(-90 ${RING.cx} ${RING.cy})`}
          stroke="url(#completionRing)"
          strokeWidth={2.5}
          strokeOpacity={0.7}
          strokeDasharray={[CIRCUMFERENCE, CIRCUMFERENCE]}
          animatedProps={ringDash}
        />
      </Svg>
      {TILES.map((tile) => (
        <IconTile key={tile.icon} {...tile} gathered={gathered} />
      ))}
      <Animated.View style={mascotMotion}>
        <Mascot size={92} />
      </Animated.View>
      <Animated.View style={[styles.badge, badgeMotion]}>
        <DesignIcon name="check" color="#3F8F6B" strokeWidth={2.4} />
      </Animated.View>
    </View>
  );
}

function IconTile({ icon, left, top, x, y, gathered }: (typeof TILES)[number] & { gathered: SharedValue<number> }) {
  const motion = useAnimatedStyle(() => ({
    opacity: interpolate(gathered.get(), [0, 0.25, 0.85, 1], [0, 1, 0, 0]),
    transform: [{ translateX: x * gathered.get() }, { translateY: y * gathered.get() }],
  }));
  return (
    <Animated.View style={[styles.tile, { left, top }, motion]}>
      <DesignIcon name={icon} size={17} />
    </Animated.View>
  );
}

const centred = { alignItems: 'center', justifyContent: 'center' } as const;
const floating = { ...centred, position: 'absolute', boxShadow: '0 4px 14px rgba(32,33,60,0.1)' } as const;

const styles = StyleSheet.create({
  picture: { ...centred, width: WIDTH, height: HEIGHT, alignSelf: 'center' },
  ring: { position: 'absolute', left: 0, top: 0 },
  tile: { ...floating, width: 30, height: 30, borderRadius: 8, backgroundColor: '#FFFFFF' },
  badge: {
    ...floating,
    left: 148,
    top: 137,
    width: 42,
    height: 42,
    borderRadius: 21,
    borderWidth: 3,
    borderColor: '#FFFFFF',
    backgroundColor: '#E3F3EA',
  },
});
