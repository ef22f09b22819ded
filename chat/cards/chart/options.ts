import { isRecord } from '@/service/utils/unknownValues';

import type { ChartItemOptions, ChartOption } from './chartOption';
import { candlestickOption } from './kinds/candlestickOption';
import { cartesianOption } from './kinds/cartesianOption';
import { pieOption } from './kinds/pieOption';
import { scatterOption } from './kinds/scatterOption';
import type { ChartInput } from './kinds/shared';
import type { CustomChartView, FinancialChartSpec, FinancialReportView } from './reportViews';
import { polishOption } from './stylingKit';

export { CHART_CATEGORICAL, CHART_SEMANTIC } from './colors';

/** The card draws these charts taller. */
export const LARGE_VIEWS = new Set(['revenue-trend', 'segment-stack']);

const BUILDERS = new Map<unknown, (input: ChartInput) => ChartOption | null>([
  ['cartesian', cartesianOption],
  ['pie', pieOption],
  ['scatter', scatterOption],
  ['candlestick', candlestickOption],
]);

/** Null for a chart that cannot be drawn; a malformed description throws. */
export function buildFinancialChartOption(
  view: FinancialReportView,
  chart: FinancialChartSpec,
  options: ChartItemOptions = {},
): ChartOption | null {
  const dataset = view.datasets?.find(({ id }) => id === chart.dataset_id);
  if (!dataset?.rows?.length) return null;
  const option = BUILDERS.get(chart.kind)?.({ chart, dataset, subject: view.subject, options });
  return option ? polishOption(option, { ownLayout: true, ...options }) : null;
}

/** Deletes, at any depth, each formatter that is no text template: the engine would try to call it. */
export function sanitizeFormatters(value: unknown) {
  if (isRecord(value) && typeof value.formatter !== 'string') delete value.formatter;
  if (typeof value === 'object' && value !== null) Object.values(value).forEach(sanitizeFormatters);
}

export function buildCustomChartOption(view: CustomChartView, options: ChartItemOptions = {}): ChartOption | null {
  if (!view.option || (view.renderer && view.renderer !== 'echarts')) return null;
  const option: unknown = JSON.parse(JSON.stringify(view.option));
  sanitizeFormatters(option);
  return isRecord(option) && option.series ? polishOption(option, options) : null;
}
