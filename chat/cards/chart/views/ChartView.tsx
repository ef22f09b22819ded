import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { View } from 'react-native';

import { awaitTurn } from '../drawingTurns';
import type { EngineChartProps } from './EngineChart';

type Library = typeof import('./EngineChart');

let loadedLibrary: Library | undefined;

/** The one way to the chart library. Not `lazy`, which would remember a failed download for good. */
async function loadLibrary() {
  loadedLibrary = await import('./EngineChart');
  return loadedLibrary;
}

interface ChartViewProps extends Omit<EngineChartProps, 'width'> {
  /** What a screen reader says in place of the drawing. */
  label: string;
}

/** Draws an option over the width of its parent. */
export function ChartView({ label, ...chart }: ChartViewProps) {
  const [width, setWidth] = useState(0);
  const [library, setLibrary] = useState(loadedLibrary);
  const [isDue, setIsDue] = useState(chart.immediate ?? false);
  const place = useRef<View>(null);
  const isWaiting = width > 0 && !library;
  const isReady = width > 0 && library !== undefined;
  const fail = useEffectEvent((error: unknown) => chart.onError?.(error));

  useEffect(() => {
    if (isWaiting) loadLibrary().then(setLibrary, (error: unknown) => fail(error));
  }, [isWaiting]);

  useEffect(() => (isReady && !isDue ? awaitTurn(place, () => setIsDue(true)) : undefined), [isReady, isDue]);

  return (
    <View
      ref={place}
      role="img"
      aria-label={label}
      accessible
      style={{ height: chart.height }}
      onLayout={({ nativeEvent: { layout } }) => {
        // A covered screen measures nothing; its charts stay as they are.
        if (layout.width > 0) setWidth(Math.floor(layout.width));
      }}
    >
      {library && isReady && isDue ? <library.EngineChart {...chart} width={width} /> : null}
    </View>
  );
}
