import { CandlestickChart, LineChart } from 'echarts/charts';
import {
  GridComponent,
  MarkPointComponent,
  TitleComponent,
  TooltipComponent,
  VisualMapComponent,
} from 'echarts/components';
import { init, use as register } from 'echarts/core';
import { SVGRenderer } from 'echarts/renderers';

import { buildCustomChartOption } from './options';

const COMPONENTS = [GridComponent, MarkPointComponent, TitleComponent, TooltipComponent, VisualMapComponent];
register([CandlestickChart, LineChart, ...COMPONENTS, SVGRenderer]);

/** What the engine itself makes of a custom chart. */
function draw(yAxis: object, series: object, more?: object) {
  const option = { xAxis: { type: 'category', data: ['a', 'b', 'c'] }, yAxis, series, ...more };
  const chart = init(null, null, { renderer: 'svg', ssr: true, width: 300, height: 200 });
  const ohlcLabels = ['Open', 'Close', 'Low', 'High'];
  try {
    chart.setOption({ ...buildCustomChartOption({ option }, { ohlcLabels }), animation: false });
    return chart.renderToSVGString();
  } finally {
    // Its clock would keep the tests from ending.
    chart.dispose();
  }
}

test.each([
  ['below', {}, ['green', 'red']],
  ['above, where the axis points down', { inverse: true }, ['red', 'green']],
])('a line that is red under zero is red %s', (_, yAxis, [top, bottom]) => {
  const pieces = [
    { lt: 0, color: 'red' },
    { gte: 0, color: 'green' },
  ];
  const more = { title: { text: 'Gains' }, visualMap: { show: false, pieces } };
  const drawing = draw(yAxis, { type: 'line', data: [-1, 2, -3] }, more);
  const colors = [...drawing.matchAll(/stop-color="(\w+)"/g)].map(([, color]) => color);
  expect([colors[0], colors.at(-1)]).toEqual([top, bottom]);
  expect(drawing).toContain('>Gains<');
});

/** Each is a box and its wicks. */
const candlesIn = (drawing: string) => drawing.match(/ d="M[^"]*ZM/g);

test('candles are drawn with marks at their highest and lowest values', () => {
  const marks = [
    { type: 'max', valueDim: 'highest' },
    { type: 'min', valueDim: 'lowest' },
  ];
  const data = [
    [20, 34, 13, 38],
    [40, 35, 30, 57],
  ];
  const drawing = draw({}, { type: 'candlestick', data, markPoint: { data: marks } });
  expect(drawing).toMatch(/>57<[^]*>13</);
  expect(candlesIn(drawing)).toHaveLength(2);
});

test('a zero on a logarithmic axis puts no number into its candle that ends the app on a phone', () => {
  const data = [
    [2, 3, 0, 4],
    [3, 2, 1, 5],
  ];
  const drawing = draw({ type: 'log' }, { type: 'candlestick', data });
  expect(drawing).not.toMatch(/Infinity|NaN/);
  expect(candlesIn(drawing)).toHaveLength(2);
});
