import { createContext, use } from 'react';
import { useWindowDimensions } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useAppWidth } from '@/platform/appWidth';

export const CONTENT_MAX_WIDTH = 720;
export const FORM_MAX_WIDTH = 480;
export const SHEET_MAX_WIDTH = 600;
export const FULL_WIDTH = Number.POSITIVE_INFINITY;

/** Where a centred column stands, in points. */
export interface ContentFrame {
  width: number;
  /** From the left edge of the pane, or of the window. */
  left: number;
  /** From the right edge of the window. */
  right: number;
  /** Empty space on each side of the column beyond the safe area. */
  gutter: number;
}

interface ContentPane {
  /** Taken on the left by a permanent side bar. */
  offsetLeft: number;
}

/** Absent where the content stands directly in the window. */
export const ContentPaneContext = createContext<ContentPane | null>(null);

type ContentFrameScope = 'pane' | 'window';

export function getContentFrame(
  windowWidth: number,
  insets: { left: number; right: number },
  maxWidth = CONTENT_MAX_WIDTH,
  offsetLeft = 0,
): ContentFrame {
  // The side bar covers the left inset, or a part of it.
  const insetLeft = Math.max(0, insets.left - offsetLeft);
  const available = Math.max(0, windowWidth - offsetLeft - insetLeft - insets.right);
  const width = Math.min(available, maxWidth);
  const gutter = (available - width) / 2;
  return { width, left: insetLeft + gutter, right: insets.right + gutter, gutter };
}

export function useContentFrame(maxWidth = CONTENT_MAX_WIDTH, scope: ContentFrameScope = 'pane'): ContentFrame {
  const window = useWindowDimensions();
  const appWidth = useAppWidth();
  const insets = useSafeAreaInsets();
  const pane = use(ContentPaneContext);
  // Dialogs and their sheets stand in a window of their own, which has its whole width.
  return scope === 'pane'
    ? getContentFrame(appWidth, insets, maxWidth, pane?.offsetLeft)
    : getContentFrame(window.width, insets, maxWidth);
}

export const useContentWidth = () => useContentFrame().width;
