export { ChartFullscreenHost } from './chart/ChartFullscreenHost';
export { dismissChartTooltipsOnTouchStart } from './chart/tooltips';
export { createCardTranslator, NativeCardProvider, useNativeCardContext } from './context';
export { NativeQuintaraAccountCard } from './quintara/NativeQuintaraAccountCard';
export { type ChatCardRef, type ChatCardType, renderNativeCard } from './renderNativeCard';
