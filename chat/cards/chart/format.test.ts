import {
  formatCompact,
  formatValue,
  isChartRenderable,
  numericValues,
  pickCompactScale,
  tickFormatter,
} from './format';

test.each([
  [12.345, { unit: 'percent' }, '12.3%', '12%'],
  [9.96, { unit: 'percent' }, '10%', '10%'],
  [-0.04, { unit: 'percent' }, '-0%', '-0%'],
  [1.24, { unit: 'percentage_point' }, '+1.2pp', '1pp'],
  [100, { unit: 'multiple' }, '100x', '100x'],
  [1_234_567, { unit: 'currency', currency: 'hkd' }, 'HK$1.2M', 'HK$1M'],
  [1_234_567, { unit: 'currency', currency: 'cad', display_scale: 'constructor' }, 'CAD 1.2M', 'CAD 1M'],
  [-1500, { unit: 'currency' }, '-$1.5K', '-$2K'],
  [2.5e9, { unit: 'currency', display_scale: 'million' }, '$2500M', '$2500M'],
  ['1200.456', { unit: 'price' }, '$1200.46', '$1200'],
  [-1_234_567, { unit: 'volume', display_scale: 'billion' }, '-1.2M', '-1M'],
  [0.0042, { unit: 'price' }, '$0.0042', '$0.0042'],
  [-1e-12, { unit: 'price' }, '-$0', '-$0'],
  [0.035, { unit: 'currency', currency: 'HKD' }, 'HK$0.035', 'HK$0.035'],
  [999_999, { unit: 'currency' }, '$1M', '$1M'],
  [-999_960, { unit: 'volume' }, '-1M', '-1M'],
  [3.14159, {}, '3.14', '3.1'],
  [1.5e30, {}, '1.5e+30', '1.5e+30'],
  [null, {}, '–', '–'],
  ['', {}, '–', '–'],
  ['n/a', { unit: 'price' }, '–', '–'],
])('writes %j in the format %j as %s, and compact as %s', (value, format, full, compact) => {
  expect([formatValue(value, format), formatValue(value, format, true)]).toEqual([full, compact]);
});

test('the labels of one axis share its scale', () => {
  const labels = [0, 250e6, 2.5e9].map((value) => formatValue(value, { unit: 'currency' }, true, 5e9));
  expect(labels).toEqual(['$0B', '$0.25B', '$2.5B']);
});

test.each([
  ['price', [182.5, 250], 250, ['$183', '$250']],
  ['price', [0, 0.4, 0.42, 0.1 + 0.2], 0.42, ['$0', '$0.4', '$0.42', '$0.3']],
  ['currency_per_share', [8.25, 8.5], 0.25, ['$8.25', '$8.5']],
  ['currency', [18.512e9, 18.514e9], 2e6, ['$18.512B', '$18.514B']],
  ['percent', [10, 10.5, 11], 1, ['10%', '11%', '11%']],
  [undefined, [1.25, 100 / 3], 32, ['1.3', '33.3']],
])('the ticks of an axis in %s read %j over a span of %f as %j', (unit, ticks, span, labels) => {
  expect(ticks.map(tickFormatter({ unit }, ticks.at(-1)!, span))).toEqual(labels);
});

test('compact numbers take the units of the language', () => {
  const chinese = ['万', '亿', '万亿'];
  expect([9999, -20_000, 120_000, 1e8].map((value) => pickCompactScale(value, chinese))).toEqual([
    undefined,
    undefined,
    [1e4, '万'],
    [1e8, '亿'],
  ]);
  expect(pickCompactScale(2.5e9, ['k', 'm', 'mrd', 'b'])).toEqual([1e9, 'mrd']);
  expect(pickCompactScale(10_000, ['one'])).toEqual([1e3, 'K']);
  expect([-1_234_567, 0, null].map((value) => formatCompact(value, [1e6, 'M']))).toEqual(['-1.23M', '0', '–']);
});

test('reads a column as numbers, and tells whether a chart has its data', () => {
  const dataset = { id: 'd', columns: [{ id: 'v' }], rows: [[3], [' 4.5 '], [null], ['n/a'], [' '], []] };
  expect(numericValues(dataset, 'v')).toEqual([3, 4.5, null, null, 0, null]);
  expect(numericValues(dataset, 'other')).toEqual([]);
  const charts = [{}, { status: 'ready' }, { status: 'pending' }, { dataset_id: 'gone' }];
  expect(
    charts.map((chart) => isChartRenderable({ datasets: [dataset] }, { id: 'c', dataset_id: 'd', ...chart })),
  ).toEqual([true, true, false, false]);
});
