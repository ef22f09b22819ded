// The whole library, because the service may send any type of series. Only `ChartView` loads this file.
import { type ECharts, init, use as register } from 'echarts';
import { useEffect, useEffectEvent, useRef } from 'react';

import { ChartSurface, SVGRenderer } from '@/platform/chart';

import type { ChartOption } from '../chartOption';
import { noteChartTouched, trackNativeChartTooltip } from '../tooltips';

register(SVGRenderer);

export interface EngineChartProps {
  option: ChartOption;
  width: number;
  height: number;
  /** Appears without an animation. */
  immediate?: boolean;
  /** Takes every gesture; otherwise a vertical drag scrolls what lies around the chart. */
  gestures?: boolean;
  onError?: (error: unknown) => void;
}

export function EngineChart({ option, width, height, immediate, gestures = false, onError }: EngineChartProps) {
  const surface = useRef<HTMLDivElement>(null);
  const engine = useRef<ECharts>(undefined);

  const attempt = useEffectEvent((work: () => void) => {
    try {
      work();
    } catch (error) {
      onError?.(error);
    }
  });
  const create = useEffectEvent(() => init(surface.current, undefined, { renderer: 'svg', width, height }));
  const draw = useEffectEvent((drawn: ChartOption) =>
    engine.current?.setOption(immediate ? { ...drawn, animation: false } : drawn, { notMerge: true }),
  );

  useEffect(() => {
    const chart = create();
    engine.current = chart;
    const release = trackNativeChartTooltip(chart);
    // The root can hear of a touch after the chart has, and then forgets the chart while its tooltip shows.
    chart.getZr().on('mouseup', () => noteChartTouched(chart));
    return () => {
      release();
      attempt(() => chart.dispose());
    };
  }, []);

  useEffect(() => {
    const chart = engine.current;
    if (chart?.getWidth() !== width || chart.getHeight() !== height) attempt(() => chart?.resize({ width, height }));
  }, [width, height]);

  useEffect(() => attempt(() => draw(option)), [option]);

  return <ChartSurface ref={surface} gestures={gestures} />;
}
