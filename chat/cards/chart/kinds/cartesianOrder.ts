import { CHART_COLORS, CHART_SEMANTIC, colorAt, hexToRgba } from '../colors';
import { numericValues } from '../format';
import type { ChartSeriesSpec } from '../reportViews';
import { type ChartInput, largestFirst, magnitude } from './shared';

/** Sorted by value even where the categories are times. */
export const RANKED_VIEWS = new Set(['peer-pe-rank', 'region-growth']);
/** Neither their categories nor their series are ever sorted. */
export const FIXED_ORDER_VIEWS = new Set([
  'valuation-scenario',
  'diverging-contribution',
  'macd',
  'rsi',
  'candlestick',
]);
export const UNRANKED_SERIES = new Set(['consensus', 'volume', 'histogram']);

const { blue, green, amber, violet, coral } = CHART_COLORS;

export const PE_BAND_COLORS = [coral, blue, green, violet];

export const SERIES_COLORS: Record<string, string> = {
  revenue: blue,
  operating_margin: blue,
  revenue_index: blue,
  revenue_yoy: blue,
  forward_pe: blue,
  actual: blue,
  commonStockRepurchased: blue,
  close: blue,
  macd: blue,
  net_income: green,
  gross_margin: green,
  income_index: green,
  net_income_yoy: green,
  growth_pct: green,
  commonDividendsPaid: green,
  ma20: green,
  eps_diluted: amber,
  net_margin: amber,
  capitalExpenditure: amber,
  ma10: amber,
  signal: amber,
  services_index: violet,
  ma5: violet,
  rsi: violet,
  ma60: coral,
  consensus: CHART_SEMANTIC.muted,
  volume: hexToRgba(blue, 0.34),
};

const PERIOD = /^(FY|[QH]\d|TTM|9M|\d{4}|\d{1,2}\/\d{1,2})/i;
const PE_BAND = /^pe_(\d+(?:\.\d+)?)x$/;

/** The indexes of the rows as they are drawn: times stay in their order, names go by the first series. */
export function rowOrder({ chart, dataset }: ChartInput, categories: string[]): number[] {
  const rows = categories.map((_, row) => row);
  const isTimeLike = chart.x?.kind === 'time' || categories.every((text) => PERIOD.test(text));
  if (FIXED_ORDER_VIEWS.has(chart.id) || (isTimeLike && !RANKED_VIEWS.has(chart.id))) return rows;
  const values = numericValues(dataset, chart.series?.[0]?.field);
  return largestFirst(rows, (row) => values[row]);
}

const bandMultiple = ({ id }: ChartSeriesSpec) => Number(PE_BAND.exec(id)?.[1]);

export interface OrderedSeries {
  spec: ChartSeriesSpec;
  color: string;
  /** The second of three or more P/E bands. */
  isMiddleBand: boolean;
}

/** The series as they are drawn and listed. The larger one gets the earlier colour and, on a single axis, comes first. */
export function seriesOrder({ chart, dataset }: ChartInput, hasOneAxis: boolean): OrderedSeries[] {
  const given = chart.series ?? [];
  const bands = given.filter(({ id }) => PE_BAND.test(id)).sort((a, b) => bandMultiple(a) - bandMultiple(b));
  const bandColors = bands.length === 2 ? [coral, green] : PE_BAND_COLORS;
  const ranked = largestFirst(
    given.filter((spec) => !FIXED_ORDER_VIEWS.has(chart.id) && !bands.includes(spec) && !UNRANKED_SERIES.has(spec.id)),
    ({ field }) => numericValues(dataset, field).reduce<number>((sum, value) => sum + magnitude(value), 0),
  );

  function colorOf(spec: ChartSeriesSpec, position: number) {
    if (bands.includes(spec)) return colorAt(bands.indexOf(spec), bandColors);
    if (ranked.includes(spec)) return colorAt(ranked.indexOf(spec));
    return (Object.hasOwn(SERIES_COLORS, spec.id) && SERIES_COLORS[spec.id]) || colorAt(position);
  }

  const ordered = hasOneAxis ? [...ranked, ...given.filter((spec) => !ranked.includes(spec))] : given;
  return ordered.map((spec, position) => ({
    spec,
    color: colorOf(spec, position),
    isMiddleBand: bands.length > 2 && bands[1] === spec,
  }));
}
