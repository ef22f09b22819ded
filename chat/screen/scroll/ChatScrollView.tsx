import Constants, { ExecutionEnvironment } from 'expo-constants';
import {
  type Ref,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react';
import {
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  type ScrollView,
  type ScrollViewProps,
  StyleSheet,
  UIManager,
} from 'react-native';
import { KeyboardChatScrollView, type KeyboardChatScrollViewProps } from 'react-native-keyboard-controller';
import { type SharedValue, useAnimatedReaction } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { scheduleOnRN } from 'react-native-worklets';

import { clearOfEdges } from '@/platform/accessibility';
import { keyboard } from '@/platform/keyboard';
import { UserScrollView } from '@/platform/userScroll';
import { neverChanges } from '@/service/utils/neverChanges';

import { LIST_BOTTOM_GAP, SCROLL_AT_END_THRESHOLD } from './insets';

/** Part of the library's chat list, and only there when the app was built with it. */
const NATIVE_VIEW = 'ClippingScrollViewDecoratorView';

export function supportsChatScrollView(): boolean {
  if (Constants.executionEnvironment === ExecutionEnvironment.StoreClient) return false;
  // The browser has no registry to ask.
  const manager: Partial<typeof UIManager> = UIManager;
  return Boolean(manager.hasViewManagerConfig?.(NATIVE_VIEW));
}

export interface ChatScrollViewProps
  extends
    ScrollViewProps,
    Pick<KeyboardChatScrollViewProps, 'keyboardLiftBehavior' | 'extraContentPadding' | 'onContentInsetChange'> {
  ref?: Ref<ScrollView>;
  /** This much of the keyboard covers nothing of the list. */
  offset?: number;
}

/** Whether a list rests at its end. It is asked whenever the list is drawn, and causes no drawing. */
function createEndWatch() {
  let isAtEnd = true;
  return {
    isAtEnd: () => isAtEnd,
    note: ({ contentOffset, layoutMeasurement, contentSize }: NativeScrollEvent) => {
      isAtEnd = contentOffset.y + layoutMeasurement.height >= contentSize.height - SCROLL_AT_END_THRESHOLD;
    },
  };
}

function useKeyboardMoves() {
  const [height, setHeight] = useState(0);
  useEffect(() => keyboard.onMove(setHeight), []);
  return height;
}

function useSharedNumber(value?: SharedValue<number>) {
  const [current, setCurrent] = useState(0);
  useAnimatedReaction(
    () => value?.get() ?? 0,
    (next, previous) => {
      if (next !== (previous ?? 0)) scheduleOnRN(setCurrent, next);
    },
    [value],
  );
  return current;
}

/** Makes room for the keyboard below the last message. */
export function FallbackChatScrollView({
  offset = 0,
  keyboardLiftBehavior = 'whenAtEnd',
  extraContentPadding,
  onContentInsetChange: _reportedByNativeViewsOnly,
  contentContainerStyle,
  onScroll,
  style,
  ref,
  ...props
}: ChatScrollViewProps) {
  const view = useRef<ScrollView>(null);
  useImperativeHandle(ref, () => view.current!, []);
  const keyboardHeight = useKeyboardMoves();
  const extraSpace = useSharedNumber(extraContentPadding);
  const [end] = useState(createEndWatch);
  const isAtEnd = useSyncExternalStore(neverChanges, end.isAtEnd);

  const lifts = keyboardLiftBehavior !== 'never' && (keyboardLiftBehavior !== 'whenAtEnd' || isAtEnd);
  const keyboardSpace = lifts ? Math.max(0, keyboardHeight - offset) : 0;
  const { paddingTop, paddingBottom } = StyleSheet.flatten(contentContainerStyle) ?? {};
  const ownSpace = typeof paddingBottom === 'number' ? paddingBottom : 0;
  const headerSpace = typeof paddingTop === 'number' ? paddingTop : 0;
  const bottomSpace = ownSpace + extraSpace + keyboardSpace;

  // A composer that grows covers the end of a list that rests there.
  useLayoutEffect(() => {
    if (end.isAtEnd()) view.current?.scrollToEnd({ animated: false });
  }, [end, paddingTop, bottomSpace]);
  return (
    <UserScrollView
      scrollEventThrottle={16}
      {...props}
      ref={view}
      style={[style, clearOfEdges(headerSpace, bottomSpace)]}
      contentContainerStyle={[contentContainerStyle, { paddingBottom: bottomSpace }]}
      onScroll={(event: NativeSyntheticEvent<NativeScrollEvent>) => {
        end.note(event.nativeEvent);
        onScroll?.(event);
      }}
    />
  );
}

/** Keeps the end of a conversation above the keyboard. */
export function ChatScrollView(props: ChatScrollViewProps) {
  const { bottom } = useSafeAreaInsets();
  const View = supportsChatScrollView() ? KeyboardChatScrollView : FallbackChatScrollView;
  return (
    <View
      offset={Math.max(bottom - LIST_BOTTOM_GAP, 0)}
      keyboardDismissMode="interactive"
      automaticallyAdjustContentInsets={false}
      contentInsetAdjustmentBehavior="never"
      showsVerticalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      keyboardLiftBehavior="whenAtEnd"
      {...props}
    />
  );
}

interface ChatScrollViewForListProps extends ChatScrollViewProps {
  chatScrollViewRef?: Ref<ScrollView>;
  /** Binds the follower, which scrolls the view from the thread that draws. */
  scrollAnimatedRef?: (view: ScrollView) => unknown;
  keyboardScrollOffset?: number;
}

/** The scroll view under the list of messages. The list, the screen and the follower each hold its handle. */
export function ChatScrollViewForList({
  ref,
  chatScrollViewRef,
  scrollAnimatedRef,
  keyboardScrollOffset = 0,
  style,
  ...props
}: ChatScrollViewForListProps) {
  const view = useRef<ScrollView>(null);
  useImperativeHandle(ref, () => view.current!, []);
  useImperativeHandle(chatScrollViewRef, () => view.current!, []);
  useLayoutEffect(() => {
    if (view.current) scrollAnimatedRef?.(view.current);
  }, [scrollAnimatedRef]);
  return (
    <ChatScrollView
      {...props}
      ref={view}
      offset={keyboardScrollOffset}
      automaticallyAdjustContentInsets={false}
      contentInsetAdjustmentBehavior="never"
      style={[style, { flex: 1, minHeight: 0 }]}
    />
  );
}
