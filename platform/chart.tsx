import SvgChart, { type DispatchEvents } from '@wuba/react-native-echarts/svgChart';
import type { Ref } from 'react';
import { Gesture } from 'react-native-gesture-handler';

export { SVGRenderer } from '@wuba/react-native-echarts/svgChart';

export interface ChartSurfaceProps {
  /** Receives what the engine takes for its element. */
  ref: Ref<HTMLDivElement>;
  /** Pinch and every drag; otherwise only a tap and a sideways drag. */
  gestures: boolean;
}

const DRAG_SLOP = 8;

/** The library's own pan has no direction, and would keep the list around the chart from scrolling. */
const tapOrSidewaysDrag = (_: unknown, dispatch: DispatchEvents) => [
  Gesture.Pan()
    .runOnJS(true)
    .maxPointers(1)
    .activeOffsetX([-DRAG_SLOP, DRAG_SLOP])
    .failOffsetY([-DRAG_SLOP, DRAG_SLOP])
    .onStart((touch) => dispatch(['mousedown', 'mousemove'], touch))
    .onUpdate((touch) => dispatch(['mousemove'], touch))
    .onEnd((touch) => dispatch(['mouseup'], touch)),
  Gesture.Tap()
    .runOnJS(true)
    .onStart((touch) => dispatch(['mousedown', 'mousemove', 'mouseup', 'click'], touch)),
];

/** Where the chart engine draws; it takes its size from the engine. */
export function ChartSurface({ ref, gestures }: ChartSurfaceProps) {
  return <SvgChart ref={ref} useRNGH gesture={gestures ? undefined : tapOrSidewaysDrag} />;
}
