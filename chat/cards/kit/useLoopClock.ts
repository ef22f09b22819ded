import { NavigationContext } from 'expo-router/react-navigation';
import { use, useEffect } from 'react';
import { Easing, type SharedValue, useSharedValue, withRepeat, withTiming } from 'react-native-reanimated';

/** Runs evenly from 0 to 1, again and again. It rests at 0 while it is off or its screen is covered. */
export function useLoopClock(periodMs: number, isOn = true): SharedValue<number> {
  const clock = useSharedValue(0);
  // Sheets are drawn outside every screen, where the router's own hooks would throw.
  const screen = use(NavigationContext);

  useEffect(() => {
    if (!isOn) return;
    const rest = () => clock.set(0);
    const run = () => {
      rest();
      clock.set(withRepeat(withTiming(1, { duration: periodMs, easing: Easing.linear }), -1));
    };
    if (screen?.isFocused() ?? true) run();
    const stopListening = [screen?.addListener('focus', run), screen?.addListener('blur', rest)];
    return () => {
      stopListening.forEach((stop) => stop?.());
      rest();
    };
  }, [clock, screen, isOn, periodMs]);

  return clock;
}
