// For code outside the cards; they import the single files.
export { CHART_CATEGORICAL, CHART_SEMANTIC } from './colors';
export { formatValue, isChartRenderable } from './format';
export { loadChartReport, parseChartCardParams, parseChartRef, peekChartReport, setChartReportLoader } from './reports';
export { mergeAdjacentChartCards } from '@/chat/text/markers';
