export { ChartFullscreenHost } from './chart/views/ChartFullscreen';
export { dismissChartTooltipsOnTouchStart } from './chart/views/tooltips';
export { createCardTranslator, NativeCardProvider, useNativeCardContext } from './context';
export { NativeQuintaraAccountCard } from './quintara/NativeQuintaraAccountCard';
export { renderNativeCard } from './renderNativeCard';
