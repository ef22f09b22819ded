import { createContext } from 'react';
import type { ViewStyle } from 'react-native';

export const SCREEN_HEADER_BUTTON_SIZE = 44.5;
export const SCREEN_HEADER_HORIZONTAL_GUTTER = 20;
export const SCREEN_HEADER_BOTTOM_PADDING = 12;

/** Header buttons stand in a row, or in a column inside a vertical rail. */
export const ScreenHeaderAxisContext = createContext<'horizontal' | 'vertical'>('horizontal');

export const screenHeaderNavContainerStyle = {
  headerLeftContainerStyle: {
    paddingLeft: SCREEN_HEADER_HORIZONTAL_GUTTER,
    paddingBottom: SCREEN_HEADER_BOTTOM_PADDING,
  },
  headerRightContainerStyle: {
    paddingRight: SCREEN_HEADER_HORIZONTAL_GUTTER,
    paddingBottom: SCREEN_HEADER_BOTTOM_PADDING,
  },
  headerTitleContainerStyle: { paddingBottom: SCREEN_HEADER_BOTTOM_PADDING, justifyContent: 'center' },
} as const satisfies Record<string, ViewStyle>;
