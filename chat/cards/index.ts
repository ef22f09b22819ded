export { ChartFullscreenHost, dismissChartTooltipsOnTouchStart } from './ChartFullscreenHost';
export { createCardTranslator, NativeCardProvider, useNativeCardContext } from './context';
export { NativeQuintaraAccountCard } from './quintara/NativeQuintaraAccountCard';
export { renderNativeCard } from './renderNativeCard';
