import { router } from 'expo-router';
import { type ComponentType, createElement, useState } from 'react';
import { View } from 'react-native';

import { FailureNotice } from './ErrorBoundary';
import { useLoadedView } from './useLoadedView';

export const BarePage = () => <View className="flex-1 bg-page" />;

const goHome = () => router.replace('/');

/** A screen whose code is loaded when it first opens. Until then the bare page shows. */
export function lazyScreen(load: () => Promise<ComponentType>, WhileLoading: ComponentType = BarePage) {
  return function LazyScreen() {
    const [hasFailed, setHasFailed] = useState(false);
    const view = useLoadedView(load, () => setHasFailed(true));
    // The code is asked for again, and the screen then comes by itself. Nobody has to wait for that.
    if (!view && hasFailed) return <FailureNotice testID="app-error" action="home" onPress={goHome} />;
    return createElement(view ?? WhileLoading);
  };
}
