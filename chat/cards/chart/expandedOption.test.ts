import { buildExpandedOption } from './expandedOption';

test('only a chart along categories or time is zoomed, and it keeps a slider of its own', () => {
  const scatter = { xAxis: { type: 'value' } };
  expect(buildExpandedOption(scatter)).toBe(scatter);

  const xAxis = { type: 'category', axisLabel: { interval: () => true, rotate: 9 } };
  expect(buildExpandedOption({ xAxis, grid: { top: 5 }, dataZoom: [{ type: 'inside' }, { id: 'own' }] })).toMatchObject(
    {
      xAxis: { axisLabel: { interval: 'auto', rotate: 9 } },
      grid: [{ top: 5, bottom: 64 }],
      dataZoom: [{ id: 'own' }, { type: 'inside', xAxisIndex: 0 }, { type: 'slider', xAxisIndex: 0, height: 28 }],
    },
  );
});

test('stacked grids zoom together, and keep their proportions above the slider', () => {
  const grid = [
    { top: 10, height: '60%' },
    { bottom: 0, height: '20%' },
  ];
  const expanded = buildExpandedOption({ xAxis: [{ type: 'time' }, { type: 'time' }], grid });
  expect(expanded.dataZoom).toMatchObject([{ xAxisIndex: [0, 1] }, { xAxisIndex: [0, 1] }]);
  expect(expanded.grid).toEqual([
    { top: '7.0%', height: '49.5%' },
    { top: '62.5%', height: '16.5%' },
  ]);
});
