// The cards that only some answers hold. Take them from `cardViews`, which keeps them out of the app's start.
export { NativeSymbolCard } from './symbol/NativeSymbolCard';
