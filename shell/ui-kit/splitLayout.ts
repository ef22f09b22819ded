import { Dimensions, StatusBar, useWindowDimensions } from 'react-native';

import { readScreenHeight } from '@/platform/readScreenHeight';

export interface SplitLayout {
  /** The history drawer stands beside the content for good. */
  split: boolean;
  sidebarWidth: number;
}

export const SPLIT_MIN_WINDOW_WIDTH = 800;
export const SPLIT_SIDEBAR_WIDTH = 300;

export function getSplitLayout(windowWidth: number): SplitLayout {
  const split = windowWidth >= SPLIT_MIN_WINDOW_WIDTH;
  return { split, sidebarWidth: split ? SPLIT_SIDEBAR_WIDTH : 0 };
}

export const useSplitLayout = () => getSplitLayout(useWindowDimensions().width);

const PROMPT_INPUT_MIN_BOTTOM = 24;
const SMALLEST_NAVIGATION_BAR = 16;
const TALLEST_NAVIGATION_BAR = 48;

/** Some phones report no bottom inset although their navigation bar covers the window. */
function hiddenNavigationBarHeight() {
  const { height: window } = Dimensions.get('window');
  const estimate = Math.max(0, readScreenHeight() - window - (StatusBar.currentHeight ?? 0));
  return estimate < SMALLEST_NAVIGATION_BAR ? 0 : Math.min(estimate, TALLEST_NAVIGATION_BAR);
}

export function getPromptInputBottomPadding(bottomInset: number) {
  const inset = Math.max(0, bottomInset);
  return Math.max(inset, inset === 0 ? hiddenNavigationBarHeight() : 0, PROMPT_INPUT_MIN_BOTTOM);
}
