import { useWindowDimensions } from 'react-native';
import { useSafeAreaFrame } from 'react-native-safe-area-context';

/** A wider gap is that of a phone just turned, which tells the frame a moment later. */
const WIDEST_NAVIGATION_BAR = 100;

/** From Android 15 on, the window reaches under navigation buttons at its side, and the app stands beside them. */
export function useAppWidth(): number {
  const { width } = useWindowDimensions();
  const frame = useSafeAreaFrame();
  const gap = width - frame.width;
  return gap > 1 && gap < WIDEST_NAVIGATION_BAR ? frame.width : width;
}
