import type { ChartOption } from '../chartOption';
import { formatValue, numericValues } from '../format';
import { categoryAxis, chartGrid, chartTooltip, tooltipLines } from '../stylingKit';
import {
  axisFormat,
  categoryOfDate,
  categoryTexts,
  type ChartInput,
  figureAxis,
  markLines,
  type Values,
} from './shared';

/** The engine puts the position of the category before the four values. */
interface HoveredCandle {
  data: [position: number, ...values: Values];
}

export function candlestickOption(input: ChartInput): ChartOption {
  const { chart, dataset, options } = input;
  const fieldOf = (value: 'open' | 'close' | 'low' | 'high') => chart.ohlc?.[value] ?? value;
  const columns = (['open', 'close', 'low', 'high'] as const).map((value) => numericValues(dataset, fieldOf(value)));
  const format = axisFormat(chart.axis ?? chart.axes?.[0], dataset, fieldOf('close'));
  const categories = categoryTexts(input);

  function describe(hovered: HoveredCandle | HoveredCandle[] | undefined) {
    const [candle] = [hovered].flat();
    if (!candle) return '';
    const [position, open, close, low, high] = candle.data;
    const text = (value: unknown) => formatValue(value, format);
    const lines = [`O ${text(open)}  H ${text(high)}`, `L ${text(low)}  C ${text(close)}`];
    return tooltipLines([categories[position] ?? '', ...lines], options);
  }

  return {
    tooltip: { ...chartTooltip('axis', options), formatter: describe },
    grid: chartGrid({ top: 22 }),
    xAxis: categoryAxis(categories, { boundaryGap: true }),
    yAxis: figureAxis(format, numericValues(dataset, fieldOf('high')), { scale: true }),
    series: [
      {
        name: chart.title,
        type: 'candlestick',
        data: (dataset.rows ?? []).map((_, row) => columns.map((values) => values[row] ?? null)),
        barMaxWidth: 14,
        ...markLines(chart.annotations, format, (value) => categoryOfDate(input, value)),
      },
    ],
  };
}
