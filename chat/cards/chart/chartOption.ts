import { isRecord } from '@/service/utils/unknownValues';

/** An ECharts option, or a part of one. The service writes some of them, so nothing in it is taken for granted. */
export type ChartOption = Record<string, unknown>;

export interface ChartItemOptions {
  /** The language's units for large numbers. */
  numberUnits?: string[];
  /** The words for open, close, low and high. */
  ohlcLabels?: string[];
  /** The chart is worked with a finger. */
  native?: boolean;
}

/** Most members of an option may be one value or a list of them. */
export function listOf(value: unknown): unknown[] {
  if (Array.isArray(value)) return value;
  return value === undefined || value === null ? [] : [value];
}

export const recordOf = (value: unknown): ChartOption => (isRecord(value) ? value : {});

/** Changes one record or each of a list, and keeps that form. */
export function mapRecords(value: unknown, change: (record: ChartOption) => ChartOption): unknown {
  const changed = (entry: unknown) => (isRecord(entry) ? change(entry) : entry);
  return Array.isArray(value) ? value.map(changed) : changed(value);
}

/** Records on both sides are merged, at any depth; otherwise `given` wins. */
export function overDefaults(defaults: ChartOption, given: ChartOption = {}): ChartOption {
  const merged = Object.entries(given).map(([key, value]) => {
    const fallback = defaults[key];
    return [key, isRecord(fallback) && isRecord(value) ? overDefaults(fallback, value) : value];
  });
  return { ...defaults, ...Object.fromEntries(merged) };
}

/** What a chart needs above its grid: a mark stands above its value, which may be the highest. */
export const marksRoom = ({ series }: ChartOption) => (listOf(series).some((one) => recordOf(one).markPoint) ? 30 : 0);
