import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Polyline } from 'react-native-svg';

import { appTranslator } from '@/i18n/translator';
import { playAppState } from '@/platform/testAppState';
import { useAuthStore } from '@/session/authStore';

import { type BackTest, type CardApi, initCardApi } from '../cardApi';
import { AI_PORTFOLIO_PAGE_URL } from '../cardSettings';
import { type NativeCardContextValue, NativeCardProvider } from '../context';
import { ChatCardTrackScope, setChatCardTracker } from '../tracking';
import { NativeAiPortfolioCard } from './NativeAiPortfolioCard';
import type { PortfolioProps } from './PortfolioChart';

const data = { title: 'Calm growth', portfolioDetails: [{ symbol: 'AAPL', percentage: 0.6 }] };
const backTest = (...returns: number[]): BackTest => ({
  profitPercent: returns.at(-1) ?? 0,
  points: returns.map((profitPercent, start) => ({ start, profitPercent })),
});

let computed: Record<string, BackTest> = {};
const getBackTest = jest.fn(async (_user: string, _strategy: string, timeframe: string) => computed[timeframe]);

const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));

const card = (props: Partial<PortfolioProps>, context: NativeCardContextValue = {}) => (
  <NativeCardProvider value={context}>
    <ChatCardTrackScope value={{ card_type: 'aiPortfolio' }}>
      <NativeAiPortfolioCard blockId="b0" data={data} userId="u1" {...props} />
    </ChatCardTrackScope>
  </NativeCardProvider>
);

async function show(blockId: string, context?: NativeCardContextValue) {
  render(card({ blockId }, context));
  await pass(0);
}

async function pick(label: string) {
  fireEvent.press(screen.getByText('▼', { includeHiddenElements: true }));
  fireEvent.press(screen.getByRole('radio', { name: label }));
  await pass(0);
}

beforeEach(async () => {
  await act(() => appTranslator.changeLanguage('en'));
  jest.useFakeTimers();
  computed = { '1year': backTest(0, 0.2, 0.1) };
  const getTickers: CardApi['getTickers'] = async () => [{ symbol: 'AAPL', name: 'Apple', market: 'US' }];
  initCardApi({ getBackTest, getTickers, createBackTests: async () => true } as unknown as CardApi);
});
afterEach(async () => {
  // A read that still waits to be sent would keep the next test's from going out.
  await pass(1000);
  jest.useRealTimers();
});

test('a back-test stands only under its own timeframe, which the answer remembers', async () => {
  await show('b1');
  expect(screen.getByText('+10.00%')).toBeTruthy();
  expect(screen.UNSAFE_getByType(Polyline).props.points).toBe('0,176 160,4 320,90');
  await pick('1Y');
  expect(getBackTest).toHaveBeenCalledTimes(1);

  await pick('5Y');
  expect(screen.queryByText('+10.00%')).toBeNull();
  await pick('3M');
  computed['5years'] = backTest(0, 0.9);
  await pass(29_000);
  expect(screen.getByTestId('back-test-placeholder')).toBeTruthy();
  await pass(1000);
  expect(screen.queryByTestId('back-test-placeholder')).toBeNull();
  expect(screen.getByText('--')).toBeTruthy();

  computed['3months'] = backTest(-0.05);
  await show('b1');
  expect([screen.getByText('3M'), screen.getByText('-5.00%')]).toHaveLength(2);
  expect(screen.UNSAFE_queryByType(Polyline)).toBeNull();
});

test.each([
  ['nothing changes', true, () => {}],
  ['somebody else signs in', false, () => useAuthStore.setState({ userId: 'u2' })],
  ['the card gets another user', false, (blockId: string) => screen.rerender(card({ blockId, userId: 'u3' }))],
  [
    'the holdings change',
    false,
    (blockId: string) => screen.rerender(card({ blockId, data: { portfolioDetails: [] } })),
  ],
])('when %s while a picked timeframe is read, the reply shows: %s', async (blockId, isShown, meanwhile) => {
  await show(blockId);
  let arrive: (reply: BackTest) => void;
  getBackTest.mockReturnValueOnce(new Promise((resolve) => (arrive = resolve)));
  await pick('5Y');
  meanwhile(blockId);
  await act(async () => arrive(backTest(0, 0.9)));
  expect(screen.queryByText('+90.00%') !== null).toBe(isShown);
});

test('what could not be read comes later: a holding soon, the back-test when the app returns', async () => {
  const comeTo = playAppState();
  const reads = [[], [{ symbol: 'NFLX', name: 'Netflix', market: 'US' }]];
  const getTickers: CardApi['getTickers'] = async () => reads.shift() ?? [];
  initCardApi({ getBackTest, getTickers, createBackTests: async () => true } as unknown as CardApi);
  const found = computed;
  computed = {};
  render(card({ blockId: 'b3', data: { portfolioDetails: [{ symbol: 'NFLX', percentage: 0.6 }] } }));
  await pass(2000);
  expect(screen.queryByText('60%')).toBeNull();
  await pass(60_000);
  expect([screen.getByText('60%'), screen.getByText('--')]).toHaveLength(2);

  computed = found;
  act(() => {
    comeTo('background');
    comeTo('active');
  });
  await pass(0);
  expect(screen.getByText('+10.00%')).toBeTruthy();
});

test('a holding and the explore button report the press, and then lead out of the chat', async () => {
  const happened: unknown[] = [];
  const note = (what: unknown) => void happened.push(what);
  setChatCardTracker({ click: ({ action }) => note(action) });
  await show('b2', { onSymbolPress: note, onOpenUrl: note });
  await pass(1000);
  fireEvent.press(screen.getByText('60%'));
  fireEvent.press(screen.getByText('Explore AI Portfolios'));
  expect(happened).toEqual(['open_detail', { market: 'US', symbol: 'AAPL' }, 'explore', AI_PORTFOLIO_PAGE_URL]);
});
