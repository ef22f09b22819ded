import { useEffect, useId } from 'react';
import { Text, useWindowDimensions, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { create } from 'zustand';

import { useKeyboardHeight } from '../utils/useKeyboardHeight';
import type { Toast } from './globalToast';

export const FADE_MS = 180;
const BASE_DISTANCE = 16;

interface ToastStage {
  /** What the host has put up. Its time runs there, so it goes on when a window opens or closes. */
  toast: Toast | null;
  isLeaving: boolean;
  /** The open windows, the uppermost last. */
  windows: string[];
}

export const useToastStageStore = create<ToastStage>()(() => ({ toast: null, isLeaving: false, windows: [] }));

/** Lifts toasts to a fifth of the window's height, above the composer and the system's bar. */
export const toastLift = (windowHeight: number, bottomInset: number) =>
  Math.max(0, Math.round(windowHeight * 0.2) - bottomInset - BASE_DISTANCE);

/** A system window covers the app and its toasts, so each has this as its last child. The uppermost shows the toast. */
export function ToastLayer() {
  const id = useId();
  useEffect(() => {
    useToastStageStore.setState(({ windows }) => ({ windows: [...windows, id] }));
    return () => useToastStageStore.setState(({ windows }) => ({ windows: windows.filter((other) => other !== id) }));
  }, [id]);
  return <ToastOutlet windowId={id} />;
}

/** Without a window it is the app's own, which shows the toast while no window is open. */
export function ToastOutlet({ windowId }: { windowId?: string }) {
  const toast = useToastStageStore((stage) => (stage.windows.at(-1) === windowId ? stage.toast : null));
  // Followed from the start: a keyboard that is open already tells no more of its height.
  const keyboardHeight = useKeyboardHeight();
  return toast && <FadingToast toast={toast} keyboardHeight={keyboardHeight} />;
}

function FadingToast({ toast, keyboardHeight }: { toast: Toast; keyboardHeight: number }) {
  const { height } = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  const isLeaving = useToastStageStore((stage) => stage.isLeaving);
  const opacity = useSharedValue(0);
  const fade = useAnimatedStyle(() => ({ opacity: opacity.get() }));

  useEffect(() => opacity.set(withTiming(isLeaving ? 0 : 1, { duration: FADE_MS })), [isLeaving, opacity]);

  return (
    <Animated.View
      pointerEvents="box-none"
      role="alert"
      aria-live="polite"
      className="absolute inset-x-0 items-center"
      style={[{ bottom: BASE_DISTANCE + Math.max(bottom + toastLift(height, bottom), keyboardHeight) }, fade]}
    >
      <ToastContent toast={toast} />
    </Animated.View>
  );
}

function ToastContent({ toast }: { toast: Toast }) {
  const { message } = toast;
  if (typeof message === 'function') return message(toast);
  if (typeof message !== 'string') return message;
  return (
    <View
      pointerEvents="none"
      className="max-w-[92%] rounded-full px-5 py-2.5"
      style={{ backgroundColor: 'rgba(44, 44, 46, 0.95)' }}
    >
      <Text className="text-center font-geist-medium text-sm text-white">{message}</Text>
    </View>
  );
}
