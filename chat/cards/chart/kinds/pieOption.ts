import type { ChartOption } from '../chartOption';
import { colorAt } from '../colors';
import { formatValue, numericValues } from '../format';
import { chartLegend, chartTooltip } from '../stylingKit';
import { axisFormat, type ChartInput, largestFirst, textValues } from './shared';

export function pieOption({ chart, dataset, options }: ChartInput): ChartOption {
  const firstOfType = (wanted: string) => dataset.columns?.find(({ type }) => type === wanted)?.id;
  const names = textValues(dataset, chart.label_field ?? chart.x?.field ?? firstOfType('string'));
  const valueField = chart.value_field ?? chart.series?.[0]?.field ?? firstOfType('number');
  const values = numericValues(dataset, valueField);
  const format = axisFormat(chart.axes?.[0] ?? chart.axis, dataset, valueField);

  const slices = (dataset.rows ?? []).map((_, row) => ({ name: names[row] ?? '', value: values[row] ?? null }));
  return {
    tooltip: { ...chartTooltip('item', options), valueFormatter: (value: unknown) => formatValue(value, format) },
    legend: chartLegend({ bottom: 0, top: 'auto', left: 0, right: 0, type: 'scroll', pageIconSize: 9 }),
    series: [
      {
        name: chart.title,
        type: 'pie',
        radius: ['36%', '62%'],
        center: ['50%', '45%'],
        label: { formatter: '{b}\n{d}%' },
        data: largestFirst(slices, ({ value }) => value).map((slice, position) => ({
          ...slice,
          itemStyle: { color: colorAt(position) },
        })),
      },
    ],
  };
}
