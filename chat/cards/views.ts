// The cards that only some answers hold. Take them from `cardViews`, which keeps them out of the app's start.
export { NativeChartCard } from './chart/NativeChartCard';
export { NativeOrderDetailCard } from './orders/NativeOrderDetailCard';
export { NativePlaceOrderCard } from './orders/NativePlaceOrderCard';
export { NativeAiPortfolioCard } from './portfolio/NativeAiPortfolioCard';
export { NativeVoskstarCard } from './starTrader/NativeVoskstarCard';
export { NativeSymbolCard } from './symbol/NativeSymbolCard';
