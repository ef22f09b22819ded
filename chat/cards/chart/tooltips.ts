/** The engine of one chart, as far as its tooltip goes. */
interface ChartEngine {
  getZr(): {
    on(event: 'mousedown', listener: () => void): unknown;
    off(event: 'mousedown', listener: () => void): unknown;
  };
  dispatchAction(action: { type: string; currTrigger?: string }): void;
}

/** A finger never leaves a chart as a mouse does, so these may still show a tooltip. */
const touchedCharts = new Set<ChartEngine>();

export function noteChartTouched(engine: ChartEngine) {
  touchedCharts.add(engine);
}

/** Gives the function that ends the tracking. */
export function trackNativeChartTooltip(engine: ChartEngine): () => void {
  const surface = engine.getZr();
  const onTouch = () => noteChartTouched(engine);
  surface.on('mousedown', onTouch);
  return () => {
    surface.off('mousedown', onTouch);
    touchedCharts.delete(engine);
  };
}

export function hideNativeChartTooltips() {
  for (const engine of [...touchedCharts]) {
    try {
      engine.dispatchAction({ type: 'hideTip' });
      engine.dispatchAction({ type: 'updateAxisPointer', currTrigger: 'leave' });
    } catch {
      // A chart that has failed shows no tooltip.
    }
    touchedCharts.delete(engine);
  }
}

/** Hides open tooltips on any touch. False: the touch goes on to what was touched. */
export function dismissChartTooltipsOnTouchStart(): boolean {
  hideNativeChartTooltips();
  return false;
}
