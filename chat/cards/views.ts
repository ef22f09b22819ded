// The cards that only some answers hold. Take them from `cardViews`, which keeps them out of the app's start.
export { NativeOrderDetailCard } from './orders/NativeOrderDetailCard';
export { NativePlaceOrderCard } from './orders/NativePlaceOrderCard';
export { NativeVoskstarCard } from './starTrader/NativeVoskstarCard';
export { NativeSymbolCard } from './symbol/NativeSymbolCard';
