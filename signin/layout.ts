import type { EdgeInsets } from 'react-native-safe-area-context';

/** Between the edge of the form column and its content. */
export const AUTH_HORIZONTAL_PAD = 28;

const LEAST_HEADER_HEIGHT = 44;

/** Vertical places on a form screen. All but the first count from below the header. */
export interface AuthLoginScreenLayout {
  /** Keeps content clear of the transparent header. */
  headerInset: number;
  tabsTop: number;
  inputTop: number;
  otpViewTop: number;
}

/** Chat screens float beneath the same kind of header and ask here too. */
export const getAuthHeaderInset = ({ top }: Pick<EdgeInsets, 'top'>, headerHeight: number) =>
  Math.max(headerHeight, top + LEAST_HEADER_HEIGHT);

/** Keeps the form at the same place on the screen whatever the header's height, but never too close to it. */
export function getAuthLoginScreenLayout(insets: Pick<EdgeInsets, 'top'>, headerHeight = 0): AuthLoginScreenLayout {
  const headerInset = getAuthHeaderInset(insets, headerHeight);
  const place = (floor: number, least: number, belowTop: number) =>
    Math.max(floor, Math.max(least, insets.top + belowTop) - headerInset);
  return {
    headerInset,
    tabsTop: place(8, 82, 60),
    inputTop: place(72, 152, 130),
    otpViewTop: place(20, 100, 78),
  };
}

export const useAuthLoginLayout = getAuthLoginScreenLayout;
