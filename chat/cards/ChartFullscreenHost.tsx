// There are no charts yet; the root layout has their places ready.

/** Shows one chart above all screens. */
export const ChartFullscreenHost = () => null;

/** Hides open tooltips on any touch. False: the touch goes on to what was touched. */
export const dismissChartTooltipsOnTouchStart = (): boolean => false;
