import type { ReactNode } from 'react';
import { type EdgeInsets, SafeAreaProvider } from 'react-native-safe-area-context';

import { ToastProvider } from '@/service/toast/ToastProvider';

const frame = { x: 0, y: 0, width: 390, height: 844 };
const noInsets = { top: 0, left: 0, right: 0, bottom: 0 };

/** For tests: a phone around what is drawn. */
export const OnPhone = ({ insets = noInsets, children }: { insets?: EdgeInsets; children: ReactNode }) => (
  <SafeAreaProvider initialMetrics={{ frame, insets }}>
    <ToastProvider>{children}</ToastProvider>
  </SafeAreaProvider>
);
