import LottieView from 'lottie-react-native';

export interface LottieAnimationProps {
  /** Parsed Lottie JSON. The same object is parsed by the player only once. */
  animation: object;
  size: number;
}

/** Plays at once and without end, fitted into a square. */
export function LottieAnimation({ animation, size }: LottieAnimationProps) {
  return (
    <LottieView
      source={animation as React.ComponentProps<typeof LottieView>['source']}
      autoPlay
      loop
      cacheComposition
      renderMode="HARDWARE"
      resizeMode="contain"
      style={{ width: size, height: size }}
    />
  );
}
