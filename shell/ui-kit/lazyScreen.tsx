import { type ComponentType, lazy, Suspense } from 'react';
import { View } from 'react-native';

export const BarePage = () => <View className="flex-1 bg-page" />;

/** A screen whose code is loaded when it first opens. Until then the bare page shows. */
export function lazyScreen(load: () => Promise<ComponentType>, WhileLoading: ComponentType = BarePage) {
  const Screen = lazy(async () => ({ default: await load() }));
  return function LazyScreen() {
    return (
      <Suspense fallback={<WhileLoading />}>
        <Screen />
      </Suspense>
    );
  };
}
