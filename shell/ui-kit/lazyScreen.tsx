import { type ComponentType, createElement } from 'react';
import { View } from 'react-native';

import { useLoadedView } from './useLoadedView';

export const BarePage = () => <View className="flex-1 bg-page" />;

/** A screen whose code is loaded when it first opens. Until then the bare page shows. */
export function lazyScreen(load: () => Promise<ComponentType>, WhileLoading: ComponentType = BarePage) {
  return function LazyScreen() {
    return createElement(useLoadedView(load) ?? WhileLoading);
  };
}
