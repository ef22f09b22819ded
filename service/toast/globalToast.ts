import type { ReactNode } from 'react';
import { create } from 'zustand';

const DEFAULT_DURATION_MS = 2000;

export interface Toast {
  message: ToastMessage;
  duration: number;
}

/** A text gets the app's bubble; a view is shown as it is. */
type ToastMessage = string | Exclude<ReactNode, string> | ((toast: Toast) => ReactNode);

interface ToastOptions {
  /** In milliseconds. */
  duration?: number;
}

/** The one toast on screen. Each new record is a new toast, even with the same text. */
export const useToastStore = create<{ toast: Toast | null }>()(() => ({ toast: null }));

/** Shows a short notice near the bottom of the screen. It replaces the one that is visible. */
export function showGlobalToast(message: ToastMessage, { duration = DEFAULT_DURATION_MS }: ToastOptions = {}) {
  useToastStore.setState({ toast: { message, duration } });
}

export function hideToast(toast: Toast) {
  if (useToastStore.getState().toast === toast) useToastStore.setState({ toast: null });
}
