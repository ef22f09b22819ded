/*
 * Drives the chart card with a fake report loader and checks what appears on the screen. A test
 * files its replies with `serve`, renders the card with the ids it got back as `params`, and lets
 * the loads finish with `settle` before it looks. The loader reads `replies` at the moment of each
 * call, so a test can change what a report answers between two loads.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Modal } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';

import { appTranslator } from '@/i18n/translator';

import { NativeChartCard } from './NativeChartCard';
import { setChartReportLoader } from './reports';

let count = 0;
const replies = new Map<string, unknown>();
const loader = jest.fn(async (reportId: string) => replies.get(reportId));

/**
 * Each call takes a new id, `r_` and the count padded with zeros to 24 digits, so no test meets a
 * report that an earlier one has loaded. The reply may be a promise, which the async loader then
 * waits for.
 */
function serve(reply: unknown) {
  const id = `r_${String(++count).padStart(24, '0')}`;
  replies.set(id, reply);
  return id;
}

/**
 * A chart given as `{}` is a drawable pie with the id `sales`; the given fields override these
 * defaults.
 */
const report = (symbol: string, ...charts: object[]) => ({
  data: {
    artifactType: 'financial_report',
    view: {
      subject: { symbol },
      charts: charts.map((chart) => ({ id: 'sales', title: 'Sales', kind: 'pie', dataset_id: 'd', ...chart })),
      datasets: [{ id: 'd', columns: [{ id: 'value', type: 'number' }], rows: [[1]] }],
      sources: [
        { id: 's1', dataset: 'Filings', provider: 'Registry', source_as_of: '2025-10-30T08:00:00Z' },
        { id: 's2', provider: 'Exchange' },
      ],
    },
  },
});

const card = (params: string) => (
  <SafeAreaInsetsContext value={{ top: 0, right: 0, bottom: 0, left: 0 }}>
    <NativeChartCard params={params} />
  </SafeAreaInsetsContext>
);
const settle = () => act(async () => {});

beforeEach(() => {
  setChartReportLoader(loader);
  return act(() => appTranslator.changeLanguage('en'));
});

test('shows each drawable chart once, whatever happens to the other reports', async () => {
  const logged = jest.spyOn(console, 'error').mockImplementation(() => {});
  const apple = serve(
    report(
      'AAPL',
      { assumptions: ['No tax'], quality: { warnings: ['Unaudited', {}] } },
      { id: 'later', status: 'pending' },
    ),
  );
  const tesla = serve(report('TSLA', { id: 'other' }, { source_ids: ['s2'] }));
  const malformed = serve(report('NVDA', { kind: 'cartesian', series: [null] }));
  // Five references leave two tabs. The 500 reply holds no report, the second reference to Apple's
  // `sales` repeats the first, the malformed report throws while its option is built, and of
  // Tesla's two charts only `sales` is named.
  render(card([serve({ code: 500 }), apple, `${apple}#sales`, malformed, `${tesla}#sales`].join(',')));
  await settle();

  expect(screen.getAllByRole('tab')).toHaveLength(2);
  expect(screen.getByRole('tab', { name: 'Sales · AAPL', selected: true })).toBeTruthy();
  for (const line of ['Unaudited', 'Assumption: No tax', 'Source: Filings · Registry · as of 2025-10-30; Exchange']) {
    expect(screen.getByText(line)).toBeTruthy();
  }
  fireEvent.press(screen.getByRole('tab', { name: 'Sales · TSLA' }));
  expect(screen.getByText('Source: Exchange')).toBeTruthy();
  expect(logged.mock.calls).toEqual([['[chart] build option failed', malformed, expect.any(Error)]]);
  logged.mockRestore();
});

test('a retry shows the skeleton again, and a card that is rebuilt shows its chart at once', async () => {
  const id = serve({ code: 500 });
  render(card(id));
  await settle();
  replies.set(id, report('AAPL', {}));
  fireEvent.press(screen.getByRole('button', { name: 'Retry' }));
  expect(screen.getByText('Generating chart…')).toBeTruthy();
  await settle();

  screen.unmount();
  render(card(id));
  expect(screen.getByText('Sales')).toBeTruthy();
  // One call for the failed load and one for the retry; the rebuilt card adds none.
  expect(loader).toHaveBeenCalledTimes(2);
});

test('a report that arrives for earlier parameters changes nothing', async () => {
  // The promise runs its function at once, so `arrive` is set before the card is first rendered.
  let arrive: (reply: unknown) => void;
  render(card(serve(new Promise((resolve) => (arrive = resolve)))));
  screen.rerender(card(serve(report('AAPL', { title: 'Newer' }))));
  await settle();
  await act(async () => arrive(report('AAPL', { title: 'Older' })));
  expect(screen.getByText('Newer')).toBeTruthy();
});

test('without a host the full screen opens in a window of its own', async () => {
  render(card(serve(report('AAPL', {}))));
  await settle();
  fireEvent.press(screen.getByRole('button', { name: 'Expand chart' }));
  // Once in the card and once in the window.
  expect(screen.getAllByText('Sales', { includeHiddenElements: true })).toHaveLength(2);
  fireEvent(screen.UNSAFE_getByType(Modal), 'requestClose');
  expect(screen.queryByRole('button', { name: 'Close' })).toBeNull();
});
