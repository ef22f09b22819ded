import { type ChartOption, listOf, mapRecords, recordOf } from './chartOption';
import { expandStackedGrids } from './stylingKit';

const SLIDER = {
  type: 'slider',
  height: 28,
  bottom: 14,
  borderColor: 'rgba(17,20,24,0.08)',
  fillerColor: 'rgba(58,131,247,0.10)',
  backgroundColor: 'rgba(17,20,24,0.02)',
  dataBackground: { lineStyle: { color: 'rgba(58,131,247,0.45)' }, areaStyle: { color: 'rgba(58,131,247,0.08)' } },
  handleStyle: { color: '#fff', borderColor: 'rgba(58,131,247,0.6)' },
  moveHandleStyle: { color: 'rgba(58,131,247,0.35)' },
  textStyle: { color: 'rgba(17,20,24,0.45)', fontSize: 11 },
  brushSelect: false,
};

/** Labels that were picked for the whole range would leave a zoomed part without any. */
function withFreeLabels(axis: ChartOption): ChartOption {
  const axisLabel = recordOf(axis.axisLabel);
  const isPicked = axis.type === 'category' && typeof axisLabel.interval === 'function';
  return isPicked ? { ...axis, axisLabel: { ...axisLabel, interval: 'auto' } } : axis;
}

/** The option for the full screen: a chart that runs along categories or time can be zoomed. */
export function buildExpandedOption(option: ChartOption): ChartOption {
  const xAxes = listOf(option.xAxis).map(recordOf);
  if (!xAxes.some(({ type }) => type === 'category' || type === 'time')) return option;

  const grids = listOf(option.grid).map(recordOf);
  const xAxisIndex = xAxes.length > 1 ? xAxes.map((_, index) => index) : 0;
  return {
    ...option,
    xAxis: mapRecords(option.xAxis, withFreeLabels),
    grid: grids.length > 1 ? expandStackedGrids(grids, 15) : [{ ...grids[0], bottom: 64 }],
    dataZoom: [
      ...listOf(option.dataZoom).filter((zoom) => recordOf(zoom).type !== 'inside'),
      { type: 'inside', xAxisIndex, filterMode: 'filter' },
      { ...SLIDER, xAxisIndex },
    ],
  };
}
