/** A number, a text or null. */
export type ReportCell = number | string | null;

export interface ReportColumn {
  id: string;
  /** "string" or "number". */
  type?: string;
  /** A value unit, or "date", or "label" for the names of a scatter chart's points. */
  unit?: string;
  currency?: string;
}

export interface ReportDataset {
  id: string;
  columns?: ReportColumn[];
  /** The cells of each row stand in the order of the columns. */
  rows?: ReportCell[][];
}

export interface ChartValueFormat {
  unit?: string;
  currency?: string;
  display_scale?: string;
}

export interface ChartAxisSpec extends ChartValueFormat {
  id?: string;
  /** False lets the range leave out zero. */
  zero_baseline?: boolean;
  label?: string;
}

export interface ChartSeriesSpec {
  id: string;
  field: string;
  label?: string;
  axis?: string;
  /** "bar"; everything else is a line. */
  mark?: string;
  stack?: boolean | string;
  area?: boolean;
}

export interface ChartAnnotation {
  kind: string;
  value: number | string;
  label?: string;
  axis?: string;
}

export interface FinancialChartSpec {
  id: string;
  kind?: string;
  dataset_id: string;
  status?: string;
  title?: string;
  subtitle?: string;
  source_ids?: string[];
  quality?: { warnings?: string[] };
  assumptions?: string[];
  series?: ChartSeriesSpec[];
  axes?: ChartAxisSpec[];
  axis?: ChartAxisSpec;
  x?: { field?: string; kind?: string };
  annotations?: ChartAnnotation[];
  label_field?: string;
  value_field?: string;
  y_field?: string;
  size_field?: string;
  x_axis?: ChartAxisSpec;
  y_axis?: ChartAxisSpec;
  size_axis?: ChartAxisSpec;
  ohlc?: { open?: string; high?: string; low?: string; close?: string };
}

export interface ReportSource {
  id: string;
  dataset?: string;
  provider?: string;
  source_as_of?: string;
  retrieved_at?: string;
}

export interface FinancialReportView {
  subject?: { name?: string; symbol?: string };
  charts?: FinancialChartSpec[];
  datasets?: ReportDataset[];
  sources?: ReportSource[];
}

/** A chart that the service delivers as a finished option. */
export interface CustomChartView {
  title?: string;
  subtitle?: string;
  notes?: string[];
  provenance?: { data_sources?: string[] };
  renderer?: string;
  option?: unknown;
}
