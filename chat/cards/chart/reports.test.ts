import { loadChartReport, parseChartCardParams, peekChartReport, setChartReportLoader } from './reports';

const ID = `r_${'a1'.repeat(12)}`;
const report = { artifactType: 'custom_chart', view: {} };
const loader = jest.fn();

let count = 0;
const newId = () => `c_${String(++count).padStart(24, '0')}`;

beforeEach(() => {
  jest.useFakeTimers({ now: 0 });
  loader.mockReset();
  setChartReportLoader(loader);
});
afterEach(() => jest.useRealTimers());

test('reads references in order and drops what is none', () => {
  const longest = 'a'.repeat(40);
  expect(parseChartCardParams(` ${ID} ,,${ID}#${longest},${ID}`)).toStrictEqual([
    { reportId: ID },
    { reportId: ID, chartId: longest },
    { reportId: ID },
  ]);
  const endings = ['0', '#', '#-a', '#A', `#${longest}a`, `;${ID}`];
  const invalid = [ID.replace('a', 'A'), ID.replace('r', 'x'), ID.slice(0, -1), ...endings.map((end) => ID + end)];
  expect(parseChartCardParams(invalid.join(','))).toEqual([]);
});

test('asks again after 1, 2 and 4 seconds while the report is not ready', async () => {
  const times: number[] = [];
  const replies = [
    () => ({ code: '503' }),
    () => Promise.reject({ status: 404, code: 500 }),
    () => Promise.reject({ code: 503 }),
    () => ({ code: '200', data: report }),
  ];
  loader.mockImplementation(() => replies[times.push(Date.now()) - 1]?.());
  const load = loadChartReport(newId());
  await jest.runAllTimersAsync();
  expect([await load, times]).toEqual([report, [0, 1000, 3000, 7000]]);
});

test.each([
  ['never ready', () => ({ code: 503 }), 4, true],
  ['refused', () => ({ code: 500, data: report }), 1, false],
  ['without a view', () => ({ code: 200, data: {} }), 1, false],
  ['lost on the way', () => Promise.reject(new Error('offline')), 1, false],
])('a report that is %s fails, and the failure is not kept', async (_, reply, requests, retryable) => {
  const id = newId();
  loader.mockImplementation(reply);
  const failure = loadChartReport(id).catch((error: unknown) => error);
  await jest.runAllTimersAsync();
  expect(await failure).toMatchObject({ message: 'chart report unavailable', retryable });
  expect(loader).toHaveBeenCalledTimes(requests);

  loader.mockResolvedValue({ data: report });
  expect(await loadChartReport(id)).toBe(report);
});

test('callers share one load, and the last fifty reports are kept', async () => {
  loader.mockResolvedValue({ data: report });
  const [first, second] = [newId(), newId()];
  expect(loadChartReport(first, 'one chat')).toBe(loadChartReport(first, 'another'));
  await loadChartReport(second);
  for (let more = 0; more < 49; more++) await loadChartReport(newId());
  expect([peekChartReport(first), peekChartReport(second)]).toEqual([undefined, report]);

  loader.mockClear();
  await Promise.all([loadChartReport(first), loadChartReport(second)]);
  expect(loader.mock.calls).toEqual([[first, undefined]]);
});
