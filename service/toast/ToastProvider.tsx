import { createContext, type ReactNode, use, useEffect } from 'react';
import { Text, useWindowDimensions, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { hideToast, showGlobalToast, type Toast, useToastStore } from './globalToast';

const FADE_MS = 180;
const BASE_DISTANCE = 16;

const toastContext = { show: showGlobalToast };
const ToastContext = createContext<typeof toastContext | null>(null);

export function useToast() {
  const toast = use(ToastContext);
  if (!toast) throw new Error('useToast 必须在 ToastProvider 内使用');
  return toast;
}

/** Lifts toasts to a fifth of the window's height, above the composer and the system's bar. */
export const toastLift = (windowHeight: number, bottomInset: number) =>
  Math.max(0, Math.round(windowHeight * 0.2) - bottomInset - BASE_DISTANCE);

/** Wraps the whole app, so that toasts lie above all screens. */
export function ToastProvider({ children }: { children?: ReactNode }) {
  const toast = useToastStore((state) => state.toast);
  return (
    <ToastContext value={toastContext}>
      <View className="flex-1">{children}</View>
      {toast && <ToastLayer toast={toast} />}
    </ToastContext>
  );
}

function ToastLayer({ toast }: { toast: Toast }) {
  const { height } = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  const opacity = useSharedValue(0);
  const fade = useAnimatedStyle(() => ({ opacity: opacity.get() }));

  useEffect(() => {
    opacity.set(withTiming(1, { duration: FADE_MS }));
    const fadeOut = setTimeout(
      () => opacity.set(withTiming(0, { duration: FADE_MS })),
      Math.max(FADE_MS, toast.duration - FADE_MS),
    );
    const end = setTimeout(() => hideToast(toast), toast.duration);
    return () => {
      clearTimeout(fadeOut);
      clearTimeout(end);
    };
  }, [toast, opacity]);

  return (
    <Animated.View
      pointerEvents="box-none"
      role="alert"
      aria-live="polite"
      className="absolute inset-x-0 items-center"
      style={[{ bottom: bottom + BASE_DISTANCE + toastLift(height, bottom) }, fade]}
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
