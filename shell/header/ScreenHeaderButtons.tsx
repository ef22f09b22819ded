import { type ReactNode, use } from 'react';
import { View } from 'react-native';

import { hapticHeaderIconTap } from '@/shell/ui-kit/haptics';

import { LiquidGlassIconButton } from '../ui-kit/glass/glassButtons';
import { SCREEN_HEADER_BUTTON_SIZE, ScreenHeaderAxisContext } from './layout';

interface ScreenHeaderIconButtonProps {
  icon: ReactNode;
  onPress: () => void;
  accessibilityLabel: string;
  preferNativeLiquidGlass?: boolean;
}

export function ScreenHeaderIconButton({ icon, onPress, ...button }: ScreenHeaderIconButtonProps) {
  return (
    <LiquidGlassIconButton
      {...button}
      size={SCREEN_HEADER_BUTTON_SIZE}
      onPress={() => {
        hapticHeaderIconTap();
        onPress();
      }}
    >
      {icon}
    </LiquidGlassIconButton>
  );
}

export function ScreenHeaderActions({ children }: { children?: ReactNode }) {
  const vertical = use(ScreenHeaderAxisContext) === 'vertical';
  return <View className={`items-center gap-3 ${vertical ? 'flex-col' : 'flex-row'}`}>{children}</View>;
}
