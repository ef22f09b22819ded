import type { ComponentType, ReactNode } from 'react';
import Animated, { Easing, type SharedValue, useAnimatedProps, withRepeat } from 'react-native-reanimated';
import Svg, { Circle, G, Path, Rect } from 'react-native-svg';

import { ALWAYS, type Curve, EASE_IN_OUT, glide, SETTLE, usePlay } from '../motion';
import {
  barPose,
  calendarPose,
  candlePose,
  CHART_BASE_Y,
  dayMarkerPose,
  glowPose,
  leftLeafPose,
  pagePose,
  plantPose,
  type Pose,
  riderPose,
  rightLeafPose,
  scanPose,
  SWING_ANCHORS,
  trendPose,
} from './scenePoses';

const AnimatedGroup = Animated.createAnimatedComponent(G);
const AnimatedPath = Animated.createAnimatedComponent(Path);

const BLUE = { stroke: '#617FB5', fill: '#DDE6F6' };
const GREEN = { stroke: '#598B73', fill: '#D5EADB' };
const SAND = { stroke: '#AC8751', fill: '#FBF3E6' };
const STEP_BY_STEP = Easing.bezier(0.4, 0, 0.2, 1);

interface SceneProps {
  reducedMotion: boolean;
}

/** Runs from 0 to 1 over and over; with reduced motion it stays at 0. */
const useLoop = (duration: number, reducedMotion: boolean, curve: Curve = EASE_IN_OUT) =>
  usePlay(() => withRepeat(glide(1, duration, curve), -1, false, undefined, ALWAYS), reducedMotion, 0);

const Canvas = ({ children }: { children: ReactNode }) => (
  <Svg width={112} height={64} viewBox="0 0 112 64" aria-hidden>
    <G fill="none" strokeWidth={1.4} strokeLinecap="round" strokeLinejoin="round">
      {children}
    </G>
  </Svg>
);

interface MovingProps {
  loop: SharedValue<number>;
  /** @worklet */
  pose: (at: number, index: number) => Pose;
  /** Which one of several like parts this is. */
  index?: number;
  children: ReactNode;
}

function Moving({ loop, pose, index = 0, children }: MovingProps) {
  const animatedProps = useAnimatedProps(() => pose(loop.get(), index));
  return <AnimatedGroup animatedProps={animatedProps}>{children}</AnimatedGroup>;
}

const Axes = () => (
  <>
    <Path d="M12 22h64M12 34h68M12 46h68" stroke="#E1E4EE" strokeWidth={1} />
    <Path d={`M12 10V${CHART_BASE_Y}h70`} stroke="#A9B0C4" />
  </>
);

const RIGHT_PAGE = 'M46 21c8-6 19-7 30-5v37c-11-2-22-1-30 5z';

export function BeginnerScene({ reducedMotion }: SceneProps) {
  const loop = useLoop(1800, reducedMotion);
  return (
    <Canvas>
      <Path d="M16 20h-4v37c12-1.5 24-1 34 4 10-5 22-5.5 34-4V20h-4" {...GREEN} />
      <Path d={`M46 21c-8-6-19-7-30-5v37c11-2 22-1 30 5z${RIGHT_PAGE}`} stroke={GREEN.stroke} fill="#FFFFFF" />
      {[25, 33, 41].map((y) => (
        <Path key={y} d={`M22 ${y}c6-.5 12 .3 18 3M70 ${y}c-6-.5-12 .3-18 3`} stroke="#B5CDBE" />
      ))}
      <Moving loop={loop} pose={pagePose}>
        <Path d={RIGHT_PAGE} stroke={GREEN.stroke} fill="#EDF6EF" />
      </Moving>
    </Canvas>
  );
}

export function IntermediateScene({ reducedMotion }: SceneProps) {
  const loop = useLoop(1800, reducedMotion);
  const trend = useAnimatedProps(() => trendPose(loop.get()));
  return (
    <Canvas>
      <Axes />
      {[15, 23, 33].map((height, bar) => (
        <Moving key={height} loop={loop} pose={barPose} index={bar}>
          <Rect x={21 + bar * 19} y={CHART_BASE_Y - height} width={12} height={height} rx={2.5} {...SAND} />
        </Moving>
      ))}
      <AnimatedPath
        d="M18 37l17-12 10 4 27-18"
        stroke={BLUE.stroke}
        strokeWidth={2}
        strokeDasharray={[100, 100]}
        animatedProps={trend}
      />
    </Canvas>
  );
}

const CANDLES = [
  { x: 24, top: 36, height: 12, look: BLUE },
  { x: 39, top: 27, height: 16, look: GREEN },
  { x: 54, top: 31, height: 11, look: BLUE },
  { x: 69, top: 18, height: 18, look: GREEN },
];

export function ExpertScene({ reducedMotion }: SceneProps) {
  const bob = useLoop(1800, reducedMotion);
  const sweep = useLoop(2200, reducedMotion);
  return (
    <Canvas>
      <Axes />
      {CANDLES.map(({ x, top, height, look }, candle) => (
        <Moving key={x} loop={bob} pose={candlePose} index={candle}>
          <Path d={`M${x} ${top - 5}v${height + 10}`} stroke={look.stroke} />
          <Rect x={x - 4} y={top} width={8} height={height} rx={1.8} {...look} />
        </Moving>
      ))}
      <Moving loop={sweep} pose={scanPose}>
        <Path d="M17 10v46" stroke="#8E80F4" strokeWidth={1.1} strokeDasharray={[2, 3]} />
      </Moving>
    </Canvas>
  );
}

export function LongTermScene({ reducedMotion }: SceneProps) {
  const loop = useLoop(3000, reducedMotion);
  return (
    <Canvas>
      <Moving loop={loop} pose={plantPose}>
        <Path d="M48 44V22" stroke={GREEN.stroke} strokeWidth={1.8} />
        <Moving loop={loop} pose={leftLeafPose}>
          <Path d="M48 32c-14 1-22-6-22-17 13-1 22 6 22 17zl-13-10" {...GREEN} />
        </Moving>
        <Moving loop={loop} pose={rightLeafPose}>
          <Path d="M48 23c0-12 8-19 22-19 0 12-8 19-22 19zl13-11" {...GREEN} />
        </Moving>
      </Moving>
      <Path d="M36 48l2.5 11.5a3 3 0 0 0 3 2.5h13a3 3 0 0 0 3-2.5L60 48" {...SAND} />
      <Rect x={33} y={43} width={30} height={6} rx={2.5} {...SAND} />
    </Canvas>
  );
}

export function DayTradeScene({ reducedMotion }: SceneProps) {
  const tear = useLoop(4200, reducedMotion, SETTLE);
  const days = useLoop(4200, reducedMotion, STEP_BY_STEP);
  return (
    <Canvas>
      <Rect x={27} y={18} width={50} height={44} rx={7} stroke="#E4D3B5" fill={SAND.fill} />
      <Rect x={24} y={15} width={50} height={44} rx={7} stroke="#D2B98F" fill={SAND.fill} />
      <Moving loop={tear} pose={calendarPose}>
        <Rect x={21} y={12} width={50} height={44} rx={7} stroke={SAND.stroke} fill="#FFFFFF" />
        <Path d="M21 25h50" stroke={SAND.stroke} />
        <Path d="M34 8v9M58 8v9" stroke={SAND.stroke} strokeWidth={2.4} />
        <Moving loop={days} pose={dayMarkerPose}>
          <Rect x={26.5} y={30.5} width={9} height={9} rx={2.8} stroke={SAND.stroke} strokeWidth={1} fill="#F6E3C0" />
        </Moving>
        {[35, 46].flatMap((y) =>
          [31, 41, 51, 61].map((x) => <Circle key={`${x},${y}`} cx={x} cy={y} r={1.5} fill={SAND.stroke} />),
        )}
      </Moving>
    </Canvas>
  );
}

/** Passes through the anchors with short bends, so that the dot, which goes straight, stays on it. */
const PRICE_LINE = SWING_ANCHORS.x
  .map((x, anchor) => {
    const y = SWING_ANCHORS.y[anchor];
    return anchor === 0 ? `M${x} ${y}` : `S${x - 6} ${y} ${x} ${y}`;
  })
  .join('');

export function SwingScene({ reducedMotion }: SceneProps) {
  const loop = useLoop(3600, reducedMotion, Easing.linear);
  return (
    <Canvas>
      <Path d={PRICE_LINE} transform="translate(0 10)" stroke={BLUE.stroke} strokeOpacity={0.22} />
      <Moving loop={loop} pose={glowPose}>
        <Path d={PRICE_LINE} stroke="#759DFF" strokeOpacity={0.18} strokeWidth={9} />
      </Moving>
      <Path d={PRICE_LINE} stroke={BLUE.stroke} strokeWidth={2} />
      {[1, 3].map((crest) => (
        <Circle
          key={crest}
          cx={SWING_ANCHORS.x[crest]}
          cy={SWING_ANCHORS.y[crest]}
          r={2.6}
          stroke={BLUE.stroke}
          fill="#FFFFFF"
        />
      ))}
      <Moving loop={loop} pose={riderPose}>
        <Circle r={3.6} stroke="#FFFFFF" fill="#4060FF" />
      </Moving>
    </Canvas>
  );
}

const SCENES: Record<string, ComponentType<SceneProps>> = {
  beginner: BeginnerScene,
  intermediate: IntermediateScene,
  expert: ExpertScene,
  pro: ExpertScene,
  long_term: LongTermScene,
  swing: SwingScene,
  day_trade: DayTradeScene,
};

export function SceneArt({ scene, reducedMotion }: SceneProps & { scene: string }) {
  const Scene = SCENES[scene];
  return Scene ? <Scene reducedMotion={reducedMotion} /> : null;
}
