/*
 * Builds chart reports once, when the module loads, and serves them by id. Financial reports pair
 * each chart with a table of columns and rows, while custom charts carry a complete ECharts
 * option. The tables come from a few shared arrays, so charts that show the same figures agree.
 * Daily dates count back from the moment of loading and do not move on while the process runs.
 */
import { data, failure } from '../../replies';
import type { ServiceParts } from '../../serviceParts';

/**
 * Cards write these ids into answers, and each has to pass the pattern in chartReports. The first
 * letter tells the shape: "r" for a financial report, "c" for a custom chart.
 */
export const REPORT_IDS = {
  results: 'r_5f3a9c1e7b2d4068a1c3e5f7',
  business: 'r_0000000000000000000000b1',
  price: 'r_0000000000000000000000c2',
  yieldCurve: 'c_0000000000000000000000d3',
  priceAndVolume: 'c_0000000000000000000000e4',
};

const BILLION = 1e9;
const texts = (id: string, unit?: string) => ({ id, type: 'string', unit });
/**
 * Every number column carries the currency, even one in percent or multiples; the unit tells how
 * to read it.
 */
const numbers = (id: string, unit: string) => ({ id, type: 'number', unit, currency: 'USD' });
/**
 * Each key becomes both the id and the field of a series, so it has to equal the id of a column in
 * the same chart's table. With 'bar', { revenue: 'Revenue' } gives id and field 'revenue', label
 * 'Revenue' and mark 'bar'.
 */
const series = (mark: string, labels: Record<string, string>) =>
  Object.entries(labels).map(([id, label]) => ({ id, field: id, label, mark }));

/** Each chart with the table that it draws. */
function financialReport(
  charts: { chart: { id: string } & Record<string, unknown>; columns: object[]; rows: unknown[][] }[],
) {
  // A chart and its table find each other through the chart's id, which therefore has to be unique
  // within a report. The chart is spread last so that it can replace the defaults, as the pie and
  // scatter charts do with kind.
  return {
    artifactType: 'financial_report',
    view: {
      subject: { name: 'Apple', symbol: 'AAPL' },
      charts: charts.map(({ chart }) => ({ kind: 'cartesian', dataset_id: chart.id, ...chart })),
      datasets: charts.map(({ chart, columns, rows }) => ({ id: chart.id, columns, rows })),
      sources: [{ id: 's1', dataset: 'Sample figures', provider: 'Local service', source_as_of: '2025-10-30' }],
    },
  };
}

/**
 * Revenue and income are in billions and are scaled up when the rows are made; gross is already a
 * percentage.
 */
const YEARS = [
  { year: 'FY2021', revenue: 366, income: 95, gross: 41.8 },
  { year: 'FY2022', revenue: 394, income: 100, gross: 43.3 },
  { year: 'FY2023', revenue: 383, income: 97, gross: 44.1 },
  { year: 'FY2024', revenue: 391, income: 94, gross: 46.2 },
  { year: 'FY2025', revenue: 416, income: 112, gross: 46.9 },
];

/**
 * Cells belong to columns by position, so rows and columns have to change together. Net margin is
 * worked out from the yearly figures: for FY2025 it is 100 * 112 / 416, about 26.9.
 */
const results = financialReport([
  {
    chart: {
      id: 'revenue-trend',
      title: 'Revenue',
      subtitle: 'Fiscal years end in September',
      series: series('bar', { revenue: 'Revenue', net_income: 'Net income' }),
    },
    columns: [texts('year'), numbers('revenue', 'currency'), numbers('net_income', 'currency')],
    rows: YEARS.map(({ year, revenue, income }) => [year, revenue * BILLION, income * BILLION]),
  },
  {
    chart: {
      id: 'margins',
      title: 'Margins',
      subtitle: 'As a share of revenue',
      series: series('line', { gross_margin: 'Gross margin', net_margin: 'Net margin' }),
      assumptions: ['One-time taxes are included'],
    },
    columns: [texts('year'), numbers('gross_margin', 'percent'), numbers('net_margin', 'percent')],
    rows: YEARS.map(({ year, revenue, income, gross }) => [year, gross, (100 * income) / revenue]),
  },
]);

/**
 * Two charts draw this table: the ranking uses only pe, and the scatter chart sets growth against
 * pe, with value as the size.
 */
const PEERS = {
  columns: [
    texts('name', 'label'),
    numbers('pe', 'multiple'),
    numbers('growth', 'percent'),
    numbers('value', 'currency'),
  ],
  rows: [
    ['Apple', 31.2, 6.4, 3400 * BILLION],
    ['Microsoft', 35.8, 15.1, 3100 * BILLION],
    ['NVIDIA', 48.5, 42, 3300 * BILLION],
    ['Tencent', 19.4, 24.8, 520 * BILLION],
  ],
};

/**
 * The five segments of the pie add up to 416, the revenue of FY2025. In the stack, services grow
 * by 10 billion a year and products take the rest, so each bar reaches that year's revenue: 68 +
 * 298 = 366 for FY2021.
 */
const business = financialReport([
  {
    chart: { id: 'segment-share', kind: 'pie', title: 'Segments' },
    columns: [texts('segment'), numbers('revenue', 'currency')],
    rows: Object.entries({ Phones: 209, Services: 109, Wearables: 36, Computers: 34, Tablets: 28 }).map(
      ([segment, revenue]) => [segment, revenue * BILLION],
    ),
  },
  {
    chart: {
      id: 'segment-stack',
      title: 'By year',
      series: series('bar', { services: 'Services', products: 'Products' }),
    },
    columns: [texts('year'), numbers('services', 'currency'), numbers('products', 'currency')],
    rows: YEARS.map(({ year, revenue }, index) => [
      year,
      (68 + 10 * index) * BILLION,
      (revenue - 68 - 10 * index) * BILLION,
    ]),
  },
  { chart: { id: 'peer-pe-rank', title: 'P/E', series: series('bar', { pe: 'P/E' }) }, ...PEERS },
  {
    chart: {
      id: 'peer-growth',
      kind: 'scatter',
      title: 'Peers',
      x: { field: 'growth' },
      y_field: 'pe',
      size_field: 'value',
      x_axis: { label: 'Growth' },
      y_axis: { label: 'P/E' },
    },
    ...PEERS,
  },
]);

const DAY_MS = 86_400_000;

/** The last one is today's quote. */
const closeOn = (day: number) =>
  Math.round(100 * (174.81 + day / 3 + 5 * Math.sin(day / 4) + 1.6 * Math.sin(day * 1.9))) / 100;

/**
 * Forty days, the oldest first: index 0 lies 39 days back and index 39 is the day of loading. The
 * price curve runs from day -2 to day 37.
 */
const DAYS = Array.from({ length: 40 }, (_, at) => {
  const day = at - 2;
  // Each day opens at the close of the day before, so the candles join up without gaps.
  const [open, close] = [closeOn(day - 1), closeOn(day)];
  // The candle holds open, close, low and high, the order that ECharts expects. Low and high are
  // whole numbers at least 0.5 beyond the body: 180.2 to 181.6 gives 179 and 183. Volume grows
  // with the day's move, here to 47 million. Dates are in UTC.
  return {
    date: new Date(Date.now() - (39 - at) * DAY_MS).toISOString().slice(0, 10),
    candle: [open, close, Math.floor(Math.min(open, close) - 0.5), Math.ceil(Math.max(open, close) + 0.5)],
    volume: Math.round(30 + 12 * Math.abs(close - open)) * 1e6,
  };
});

/**
 * The column ids follow the order within a candle, because each row spreads it behind the date.
 */
const price = financialReport([
  {
    chart: {
      id: 'candlestick',
      kind: 'candlestick',
      title: 'Apple, last 40 days',
      x: { field: 'date', kind: 'time' },
      annotations: [{ kind: 'horizontal_line', value: 174, label: 'Support' }],
    },
    columns: [texts('date', 'date'), ...['open', 'close', 'low', 'high'].map((id) => numbers(id, 'price'))],
    rows: DAYS.map(({ date, candle }) => [date, ...candle]),
  },
]);

/**
 * The option passes through unchanged, so it has to be complete and free of functions to survive
 * as JSON.
 */
const customChart = (title: string, option: object) => ({
  artifactType: 'custom_chart',
  view: {
    title,
    renderer: 'echarts',
    option,
    notes: ['Closing values'],
    provenance: { data_sources: ['Local service'] },
  },
});

/**
 * Labels and rates pair up by position: 3M has 3.9 and 30Y has 4.7.
 */
const yieldCurve = customChart('Yield curve', {
  tooltip: { formatter: '{b}<br/>{c}%' },
  xAxis: { type: 'category', data: ['3M', '2Y', '5Y', '10Y', '30Y'] },
  yAxis: { scale: true },
  series: [{ type: 'line', data: [3.9, 3.5, 3.7, 4.1, 4.7] }],
});

/**
 * Drops the year to keep the labels short: 2025-10-30 becomes 10-30.
 */
const dates = DAYS.map(({ date }) => date.slice(5));
/**
 * Two grids lie one above the other, with price in the first and volume in the second. The volume
 * series and its axes have to name index 1, or they would be drawn in the upper grid. Both use the
 * same dates, so the upper labels are hidden, and the linked pointer marks the same day in each.
 */
const priceAndVolume = customChart('Price and volume', {
  axisPointer: { link: [{ xAxisIndex: 'all' }] },
  grid: [
    { left: 52, right: 16, top: 12, height: '52%' },
    { left: 52, right: 16, top: '66%', height: '22%' },
  ],
  xAxis: [
    { type: 'category', data: dates, axisLabel: { show: false } },
    { type: 'category', data: dates, gridIndex: 1 },
  ],
  yAxis: [{ scale: true }, { gridIndex: 1, splitNumber: 2 }],
  series: [
    { name: 'Price', type: 'candlestick', data: DAYS.map(({ candle }) => candle) },
    { name: 'Volume', type: 'bar', xAxisIndex: 1, yAxisIndex: 1, data: DAYS.map(({ volume }) => volume) },
  ],
});

/**
 * The results and the yield curve have no entry, since the route falls back to them.
 */
const REPORTS = new Map<string, object>([
  [REPORT_IDS.business, business],
  [REPORT_IDS.price, price],
  [REPORT_IDS.priceAndVolume, priceAndVolume],
]);

/** The reports behind chart cards. Every other well-formed id names the results or, with "c_", the yield curve. */
export function chartReports({ routes }: ServiceParts) {
  routes.signed('GET /bot/api/charts/reports/:reportId', ({ params: { reportId = '' } }) => {
    // A missing id becomes an empty string and fails here too. The pattern wants exactly 24
    // lower-case hex digits, so a shortened or altered id gets a 404 instead of the fallback.
    if (!/^[rc]_[0-9a-f]{24}$/.test(reportId)) return failure(404, 'No such report');
    return data(REPORTS.get(reportId) ?? (reportId.startsWith('c_') ? yieldCurve : results));
  });
}
