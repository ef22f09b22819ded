import type { ChartSurfaceProps } from './chart';

export { SVGRenderer } from 'echarts/renderers';

// Out of the flow, or a drawn chart would keep its parent from getting narrower.
export function ChartSurface({ ref, gestures }: ChartSurfaceProps) {
  return <div ref={ref} style={{ position: 'absolute', touchAction: gestures ? 'none' : 'pan-y' }} />;
}
