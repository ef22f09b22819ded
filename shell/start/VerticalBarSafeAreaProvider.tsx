import type { ReactNode } from 'react';
import { SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context';

import { useVerticalBar } from '@/shell/ui-kit/verticalBar';

const MIN_TOP_INSET = 16;

/** Beside a vertical bar the system reports hardly any inset at the top, and headers would touch the edge. */
export function VerticalBarSafeAreaProvider({ children }: { children: ReactNode }) {
  const insets = useSafeAreaInsets();
  const { edge } = useVerticalBar();
  const adjusted = edge && insets.top < MIN_TOP_INSET ? { ...insets, top: MIN_TOP_INSET } : insets;
  return <SafeAreaInsetsContext value={adjusted}>{children}</SafeAreaInsetsContext>;
}
