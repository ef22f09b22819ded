/*
 * Turns the references in an answer, together with the loaded reports, into the list of charts
 * that a card can draw. `resolveChartItems` looks up the report of each reference, `itemsOf`
 * chooses the builder by the report's type, and items with a key already seen are dropped at the
 * end. What cannot be drawn gives an empty list on the way, so one bad report does not cost the
 * card its other charts.
 */
import { isRecord } from '@/service/utils/unknownValues';

import type { Translate } from '../context';
import type { ChartItemOptions, ChartOption } from './chartOption';
import { isChartRenderable } from './format';
import { buildCustomChartOption, buildFinancialChartOption, LARGE_VIEWS } from './options';
import type { ChartRef, ChartReport } from './reports';
import type { CustomChartView, FinancialChartSpec, FinancialReportView, ReportSource } from './reportViews';

/** One tab of a chart card. */
export interface ChartCardItem {
  /**
   * The report's id for a custom chart, `reportId#chartId` for a chart of a financial report.
   * Duplicates are found by it, so it must be the same however the chart was referred to.
   */
  key: string;
  title: string;
  /** Tells tabs of the same title apart. */
  symbol?: string;
  subtitle?: string;
  option: ChartOption;
  large: boolean;
  notes: string[];
  sources: string[];
}

/** By their ids. */
type ChartReports = ReadonlyMap<string, ChartReport> | Readonly<Record<string, ChartReport>>;

// A malformed report throws while its option is built, which is caught. Its texts are drawn later, so they are checked.
const textOf = (value: unknown) => (typeof value === 'string' ? value : undefined);
/**
 * Drops empty texts as well as other types: `['a', '', 3]` gives `['a']`, and anything but a list
 * gives `[]`.
 */
const textsOf = (value: unknown) => (Array.isArray(value) ? value.flatMap((entry) => textOf(entry) || []) : []);

function customItems(reportId: string, view: CustomChartView, options: ChartItemOptions): ChartCardItem[] {
  const option = buildCustomChartOption(view, options);
  if (!option) return [];
  return [
    {
      key: reportId,
      title: textOf(view.title) ?? '',
      subtitle: textOf(view.subtitle),
      option,
      large: false,
      notes: textsOf(view.notes),
      sources: textsOf(view.provenance?.data_sources),
    },
  ];
}

/**
 * A date such as `2025-10-30T08:00:00Z` is cut to its first ten characters, `2025-10-30`. Parts
 * that are missing leave no separator behind, and a source without any part gives the empty text,
 * which `sourcesOf` drops.
 */
function sourceText({ dataset, provider, source_as_of, retrieved_at }: ReportSource, t: Translate) {
  const date = textOf(source_as_of || retrieved_at)?.slice(0, 10);
  return textsOf([dataset, provider, date && t('card.chart.asOf', { date })]).join(' · ');
}

/**
 * A chart that names no sources is given all those of the report; one that names only unknown ids
 * gets none.
 */
function sourcesOf({ sources }: FinancialReportView, { source_ids }: FinancialChartSpec, t: Translate) {
  const named = textsOf(source_ids);
  const all = Array.isArray(sources) ? sources.filter((source) => isRecord(source)) : [];
  const own = named.length > 0 ? all.filter(({ id }) => named.includes(id)) : all;
  return textsOf(own.map((source) => sourceText(source, t)));
}

function financialItems(ref: ChartRef, view: FinancialReportView, t: Translate, options: ChartItemOptions) {
  return (view.charts ?? []).flatMap((chart): ChartCardItem[] => {
    // A reference without a chart id wants every chart of the report.
    const isWanted = (!ref.chartId || ref.chartId === chart.id) && isChartRenderable(view, chart);
    const option = isWanted && buildFinancialChartOption(view, chart, options);
    if (!option) return [];
    const assumptions = textsOf(chart.assumptions).map((value) => t('card.chart.assumption', { value }));
    return [
      {
        key: `${ref.reportId}#${chart.id}`,
        title: textOf(chart.title) || (textOf(chart.id) ?? ''),
        symbol: textOf(view.subject?.symbol),
        subtitle: textOf(chart.subtitle),
        option,
        large: LARGE_VIEWS.has(chart.id),
        notes: [...textsOf(chart.quality?.warnings), ...assumptions],
        sources: sourcesOf(view, chart, t),
      },
    ];
  });
}

function itemsOf(ref: ChartRef, { artifactType, view }: ChartReport, t: Translate, options: ChartItemOptions) {
  if (!isRecord(view)) return [];
  try {
    if (artifactType === 'custom_chart') return customItems(ref.reportId, view, options);
    return artifactType === 'financial_report' ? financialItems(ref, view, t, options) : [];
  } catch (error) {
    // The error ends the whole report, so charts of it that were already built are lost too, while
    // the other references go on.
    console.error('[chart] build option failed', ref.reportId, error);
    return [];
  }
}

/** A translator answers a key that it does not know with the key. */
function wordList(t: Translate, key: string) {
  const text = t(key);
  // A text that equals the key or its end counts as unknown. The units or labels are then
  // undefined; otherwise `a|b` becomes `['a', 'b']`.
  return text && !key.endsWith(text) ? text.split('|') : undefined;
}

/** The drawable charts that the references name, each once. References to reports that are missing give none. */
export function resolveChartItems(
  refs: readonly ChartRef[],
  reports: ChartReports,
  t: Translate,
  given?: ChartItemOptions,
): ChartCardItem[] {
  const options = {
    numberUnits: wordList(t, 'card.chart.numberUnits'),
    ohlcLabels: wordList(t, 'card.chart.ohlc'),
    ...given,
  };
  // A Map also keeps an id such as `constructor` from finding an inherited member of a plain
  // object.
  const byId = new Map<string, ChartReport>(reports instanceof Map ? reports : Object.entries(reports));
  const items = refs.flatMap((ref) => {
    const report = byId.get(ref.reportId);
    return report ? itemsOf(ref, report, t, options) : [];
  });
  // The first of several equal keys stays, so the tabs keep the order of the references.
  return items.filter((item, index) => items.findIndex(({ key }) => key === item.key) === index);
}

/**
 * Two charts titled `Sales` become `Sales · AAPL` and `Sales · TSLA`; a title that occurs once, or
 * has no symbol, stays as it is.
 */
export function chartTabLabels(items: readonly ChartCardItem[]): string[] {
  const isRepeated = (title: string) => items.filter((item) => item.title === title).length > 1;
  return items.map(({ title, symbol }) => (symbol && isRepeated(title) ? `${title} · ${symbol}` : title));
}
