import { useEffect, useRef } from 'react';
import { useSharedValue, withTiming, type WithTimingConfig } from 'react-native-reanimated';

/** Runs to 1 while open and to 0 while closed, from wherever it is. Nothing runs at the mount. */
export function useOpenProgress(open: boolean, timing: WithTimingConfig) {
  const goal = open ? 1 : 0;
  const progress = useSharedValue(goal);
  const lastGoal = useRef(goal);
  useEffect(() => {
    if (lastGoal.current === goal) return;
    lastGoal.current = goal;
    progress.set(withTiming(goal, timing));
  }, [goal, progress, timing]);
  return progress;
}
