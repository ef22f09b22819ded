import type { ChartItemOptions, ChartOption } from '../chartOption';
import { columnValues, findColumn, formatTick, formatValue } from '../format';
import type {
  ChartAnnotation,
  ChartAxisSpec,
  ChartValueFormat,
  FinancialChartSpec,
  FinancialReportView,
  ReportDataset,
} from '../reportViews';

/** What the option of one chart is built from. */
export interface ChartInput {
  chart: FinancialChartSpec;
  dataset: ReportDataset;
  subject: FinancialReportView['subject'];
  options: ChartItemOptions;
}

export type Values = (number | null)[];

export const textValues = (dataset: ReportDataset, field: string | undefined) =>
  columnValues(dataset, field).map((cell) => String(cell ?? ''));

/** One text for each row; dates read as month and day. */
export function categoryTexts({ chart, dataset }: ChartInput): string[] {
  const field = chart.x?.field ?? dataset.columns?.[0]?.id;
  const texts = textValues(dataset, field);
  const holdsDates = chart.x?.kind === 'time' || findColumn(dataset, field)?.unit === 'date';
  return holdsDates ? texts.map((text) => text.replace(/^\d{4}-(\d{2})-(\d{2})[\s\S]*/, '$1/$2')) : texts;
}

export function axisFormat(axis: ChartAxisSpec | undefined, dataset: ReportDataset, field?: string): ChartValueFormat {
  const column = findColumn(dataset, field);
  return {
    unit: axis?.unit ?? column?.unit,
    currency: axis?.currency ?? column?.currency,
    display_scale: axis?.display_scale,
  };
}

export const magnitude = (value: number | null | undefined) => Math.abs(value ?? 0);

export const largestMagnitude = (values: Values) =>
  values.reduce<number>((largest, value) => Math.max(largest, magnitude(value)), 0);

/** All labels of an axis take the scale of its largest value. */
export const axisLabels = (format: ChartValueFormat, values: Values) => {
  const scaleBase = largestMagnitude(values);
  return (value: number) => formatTick(value, format, scaleBase);
};

/** Largest first, those without a value last, equal ones as they came. */
export function largestFirst<Item>(items: Item[], valueOf: (item: Item) => number | null | undefined): Item[] {
  const rated = items.map((item) => ({ item, value: valueOf(item) ?? -Infinity }));
  return rated.sort((a, b) => Number(b.value > a.value) - Number(b.value < a.value)).map(({ item }) => item);
}

/** The `markLine` member of a series, or no member when there is no line to draw. */
export function markLines(
  annotations: ChartAnnotation[] | undefined,
  format: ChartValueFormat,
): { markLine?: ChartOption } {
  const data = (annotations ?? [])
    .filter(({ kind }) => kind === 'horizontal_line' || kind === 'vertical_line')
    .map(({ kind, value, label }) => ({
      ...(kind === 'vertical_line' ? { xAxis: value } : { yAxis: Number(value) }),
      label: { formatter: label ?? formatValue(value, format) },
    }));
  if (data.length === 0) return {};
  return {
    markLine: {
      symbol: 'none',
      silent: true,
      lineStyle: { color: 'rgba(17,20,24,0.32)', type: 'dashed', width: 1 },
      label: { color: 'rgba(17,20,24,0.55)', fontSize: 12, fontWeight: 680, position: 'insideEndTop' },
      data,
    },
  };
}
