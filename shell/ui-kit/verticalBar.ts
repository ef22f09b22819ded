import { create } from 'zustand';

export interface VerticalBarState {
  /** The side of the window at which a vertical bar stands. */
  edge?: 'left' | 'right';
  occlusions: readonly unknown[];
  divisions: readonly unknown[];
}

export const NO_VERTICAL_BAR: VerticalBarState = { edge: undefined, occlusions: [], divisions: [] };

// No device that the app runs on has such a bar, so nothing publishes another state.
const useVerticalBarStore = create<VerticalBarState>()(() => NO_VERTICAL_BAR);

export const useVerticalBar = (): VerticalBarState => useVerticalBarStore();

export const STATUS_ROW_CENTER_Y = 47.5;

const STATUS_ROW = {
  inline: false,
  rowTop: (buttonHeight: number) => Math.max(0, STATUS_ROW_CENTER_Y - buttonHeight / 2),
  clusterReserve: 0,
};

/** Whether header buttons share their row with the system's status icons; here they stand below it. */
export const useInlineStatusRow = () => STATUS_ROW;
