import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { SCREEN_HEADER_HORIZONTAL_GUTTER, ScreenHeaderAxisContext } from '@/shell/header/layout';
import type { VerticalBarState } from '@/shell/ui-kit/verticalBar';

interface VerticalBarRailProps {
  bar: VerticalBarState;
  primary: ReactNode;
  actions: ReactNode;
}

/** The buttons of a header as a column, beside a bar at the edge of the window. */
export function VerticalBarRail({ bar, primary, actions }: VerticalBarRailProps) {
  const { top, bottom } = useSafeAreaInsets();
  const edge = bar.edge ?? 'left';
  return (
    <ScreenHeaderAxisContext value="vertical">
      <View
        className="absolute inset-y-0 z-10 items-center justify-between"
        style={{
          [edge]: SCREEN_HEADER_HORIZONTAL_GUTTER,
          paddingTop: top,
          paddingBottom: bottom,
          pointerEvents: 'box-none',
        }}
      >
        {primary}
        {actions}
      </View>
    </ScreenHeaderAxisContext>
  );
}
