import type { ChartOption } from '../chartOption';
import { CHART_COLORS, colorAt, hexToRgba } from '../colors';
import { formatValue, numericValues } from '../format';
import { chartGrid, chartTooltip, tooltipLines } from '../stylingKit';
import {
  axisFormat,
  type ChartInput,
  figureAxis,
  largestFirst,
  largestMagnitude,
  magnitude,
  markLines,
  textValues,
  type Values,
} from './shared';

interface HoveredPoint {
  name?: string;
  /** x, y and size. */
  value: Values;
}

const subjectLook = (color: string) => ({
  z: 3,
  itemStyle: { color: hexToRgba(color, 0.92), borderColor: CHART_COLORS.structure, borderWidth: 2 },
  label: { color, fontWeight: 800 },
});

const peerLook = (color: string) => ({
  z: 2,
  itemStyle: { color: hexToRgba(color, 0.66), borderColor: color, borderWidth: 1 },
  label: { color, fontWeight: 700 },
});

function scatterPoints({ chart, dataset, subject }: ChartInput, xs: Values, ys: Values) {
  const labelField = chart.label_field ?? dataset.columns?.find(({ unit }) => unit === 'label')?.id;
  const names = textValues(dataset, labelField);
  const sizes = numericValues(dataset, chart.size_field);
  const largestSize = Math.max(largestMagnitude(sizes), 1e-9);
  const subjectNames = [subject?.name, subject?.symbol].filter(Boolean);

  const rows = (dataset.rows ?? []).map((_, row) => row);
  const weights = (chart.size_field ? sizes : ys).map((value) => value && Math.abs(value));
  const ranking = largestFirst(rows, (row) => weights[row]);

  return rows.flatMap((row) => {
    const [x = null, y = null, size = null] = [xs[row], ys[row], sizes[row]];
    if (x === null || y === null) return [];
    const name = labelField ? (names[row] ?? '') : undefined;
    const look = subjectNames.includes(name) ? subjectLook : peerLook;
    // The area of a point, not its width, stands for its size.
    const symbolSize = chart.size_field ? Math.max(12, 42 * Math.sqrt(magnitude(size) / largestSize)) : 16;
    return { name, value: [x, y, size], symbolSize, ...look(colorAt(ranking.indexOf(row))) };
  });
}

export function scatterOption(input: ChartInput): ChartOption {
  const { chart, dataset, options } = input;
  const yField = chart.y_field ?? chart.series?.[0]?.field;
  const xs = numericValues(dataset, chart.x?.field);
  const ys = numericValues(dataset, yField);
  const xFormat = axisFormat(chart.x_axis, dataset, chart.x?.field);
  const yFormat = axisFormat(chart.y_axis, dataset, yField);
  const sizeFormat = axisFormat(chart.size_axis, dataset, chart.size_field);
  const yLabel = chart.y_axis?.label;

  const describe = ({ name, value: [x, y, size = null] }: HoveredPoint) => [
    name ?? '',
    `${chart.x_axis?.label ?? ''} ${formatValue(x, xFormat)}`,
    `${yLabel ?? ''} ${formatValue(y, yFormat)}`,
    ...(chart.size_field && size !== null ? [formatValue(size, sizeFormat)] : []),
  ];

  return {
    tooltip: {
      ...chartTooltip('item', options),
      formatter: (point: HoveredPoint) => tooltipLines(describe(point), options),
    },
    grid: chartGrid({ top: 34, right: 24 }),
    xAxis: figureAxis(xFormat, xs, { scale: true, boundaryGap: ['8%', '8%'] }),
    yAxis: figureAxis(yFormat, ys, {
      scale: true,
      boundaryGap: ['12%', '16%'],
      ...(yLabel ? { name: yLabel, nameGap: 8, nameTextStyle: { align: 'left' } } : {}),
    }),
    series: [
      {
        type: 'scatter',
        data: scatterPoints(input, xs, ys),
        label: { show: true, formatter: ({ name }: HoveredPoint) => name ?? '', position: 'top' },
        labelLayout: { moveOverlap: 'shiftY', hideOverlap: true },
        ...markLines(chart.annotations, yFormat),
      },
    ],
  };
}
