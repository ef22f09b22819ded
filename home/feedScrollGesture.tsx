import { createContext, type ReactNode, use } from 'react';
import type { NativeGesture } from 'react-native-gesture-handler';

const FeedScrollContext = createContext<NativeGesture | null>(null);

export function HomeFeedScrollGestureProvider(props: { scrollNative: NativeGesture; children?: ReactNode }) {
  return <FeedScrollContext value={props.scrollNative}>{props.children}</FeedScrollContext>;
}

/** A sideways pan inside the feed blocks this gesture, so that the feed stands still under it. */
export const useHomeFeedScrollNativeGesture = () => use(FeedScrollContext);
