import { priceDecimals } from '../writtenNumbers';
import type {
  ChartValueFormat,
  FinancialChartSpec,
  FinancialReportView,
  ReportCell,
  ReportColumn,
  ReportDataset,
} from './reportViews';

type Scale = readonly [divisor: number, suffix: string];

export const DISPLAY_SCALES = {
  thousand: [1e3, 'K'],
  million: [1e6, 'M'],
  billion: [1e9, 'B'],
  trillion: [1e12, 'T'],
} as const satisfies Record<string, Scale>;

export const CURRENCY_SYMBOLS: Record<string, string> = {
  USD: '$',
  HKD: 'HK$',
  CNY: '¥',
  JPY: '¥',
  EUR: '€',
  GBP: '£',
};

const SCALES: Scale[] = Object.values(DISPLAY_SCALES);
const MISSING = '–';
const MOST_DECIMALS = 12;

export const findColumn = (dataset: ReportDataset | undefined, id: string | undefined): ReportColumn | undefined =>
  dataset?.columns?.find((column) => column.id === id);

export function columnValues(dataset: ReportDataset | undefined, id: string | undefined): ReportCell[] {
  const index = dataset?.columns?.findIndex((column) => column.id === id) ?? -1;
  return index < 0 ? [] : (dataset?.rows ?? []).map((row) => row?.[index] ?? null);
}

function toNumber(value: unknown): number | null {
  const number = value === null ? Number.NaN : Number(value);
  return Number.isNaN(number) ? null : number;
}

export const numericValues = (dataset: ReportDataset | undefined, id: string | undefined): (number | null)[] =>
  columnValues(dataset, id).map(toNumber);

export function isChartRenderable(view: FinancialReportView, chart: FinancialChartSpec): boolean {
  return (!chart.status || chart.status === 'ready') && (view.datasets ?? []).some(({ id }) => id === chart.dataset_id);
}

/** Zeros go only behind a decimal point: 12.50 gives 12.5, and 100 stays. */
const trimmed = (value: number, decimals: number) =>
  value
    .toFixed(decimals)
    .replace(/(\.\d*?)0+$/, '$1')
    .replace(/\.$/, '');

/** Ticks are round numbers: with all their decimals, no two of a short axis read the same. */
function trimmedTick(value: number, decimals: number): string {
  const round = Number(value.toPrecision(9));
  if (Math.abs(round - value) > Math.abs(value) * 1e-12) return trimmed(value, decimals);
  let needed = decimals;
  while (needed < MOST_DECIMALS && Number(round.toFixed(needed)) !== round) needed += 1;
  return trimmed(round, needed);
}

const minus = (value: number) => (value < 0 ? '-' : '');
const shownNumber = (value: unknown) => (value === '' ? null : toNumber(value));
const scaleOf = (value: number): Scale => SCALES.findLast(([divisor]) => Math.abs(value) >= divisor) ?? [1, ''];

/** An amount as it reads in its own scale: $999,999 is $1M, and not $1000K. */
function rounded(value: number, decimals: number): number {
  const [divisor] = scaleOf(value);
  return Number((Math.abs(value) / divisor).toFixed(decimals)) * divisor;
}

const isDisplayScale = (name = ''): name is keyof typeof DISPLAY_SCALES => Object.hasOwn(DISPLAY_SCALES, name);

/** Only large amounts and volumes are counted in thousands and more. */
function scaleFor({ unit, display_scale }: ChartValueFormat, base: number): Scale {
  if (unit === 'currency' && isDisplayScale(display_scale)) return DISPLAY_SCALES[display_scale];
  return unit === 'currency' || unit === 'volume' ? scaleOf(base) : [1, ''];
}

function currencySymbol(currency: string | undefined) {
  const code = String(currency || 'USD').toUpperCase();
  return CURRENCY_SYMBOLS[code] ?? `${code} `;
}

/** With `compact` and the largest value of an axis as `scaleBase`, all values of the axis share one scale. */
export const formatValue = (value: unknown, format: ChartValueFormat = {}, compact = false, scaleBase?: number) =>
  writeValue(value, format, compact, scaleBase, trimmed);

/** The labels of an axis that covers a `span` of values up to `scaleBase`. A short one needs more decimals. */
export function tickFormatter(format: ChartValueFormat, scaleBase: number, span: number) {
  const [divisor] = scaleFor(format, scaleBase);
  const write = span < divisor ? trimmedTick : trimmed;
  return (value: number) => writeValue(value, format, true, scaleBase, write);
}

function writeValue(
  value: unknown,
  format: ChartValueFormat,
  compact: boolean,
  scaleBase: number | undefined,
  write: typeof trimmed,
): string {
  const number = shownNumber(value);
  if (number === null) return MISSING;
  const size = Math.abs(number);
  const compactDecimals = scaleBase === undefined ? 0 : 2;
  const scaledDecimals = compact ? compactDecimals : 1;
  const [divisor, letter] = scaleFor(format, scaleBase ?? rounded(number, scaledDecimals));

  switch (format.unit) {
    case 'percent':
      return `${write(number, compact && size >= 10 ? 0 : 1)}%`;
    case 'percentage_point':
      return `${!compact && number > 0 ? '+' : ''}${write(number, compact ? 0 : 1)}pp`;
    case 'multiple':
      return `${write(number, 1)}x`;
    case 'currency': {
      const decimals = divisor === 1 ? priceDecimals(size, scaledDecimals) : scaledDecimals;
      return minus(number) + currencySymbol(format.currency) + write(size / divisor, decimals) + letter;
    }
    case 'price':
    case 'currency_per_share':
      return minus(number) + currencySymbol(format.currency) + write(size, priceDecimals(size, compact ? 0 : 2));
    case 'volume':
      return write(number / divisor, scaledDecimals) + letter;
    default:
      return write(number, compact ? 1 : 2);
  }
}

/** Chinese counts in steps of ten thousand, and has three units for it. */
const MYRIADS = [1e4, 1e8, 1e12];

/** Nothing below 10,000. */
export function pickCompactScale(value: number, units?: readonly string[]): Scale | undefined {
  if (!(value >= 1e4)) return undefined;
  const scales =
    units?.length === MYRIADS.length
      ? MYRIADS.map((divisor, place): Scale => [divisor, units[place] ?? ''])
      : SCALES.map(([divisor, letter], place): Scale => [divisor, units?.length === 4 ? (units[place] ?? '') : letter]);
  return scales.findLast(([divisor]) => value >= divisor);
}

export function formatCompact(value: unknown, [divisor, suffix]: Scale, decimals = 2): string {
  const number = shownNumber(value);
  if (number === null) return MISSING;
  return number === 0 ? '0' : minus(number) + trimmed(Math.abs(number) / divisor, decimals) + suffix;
}
