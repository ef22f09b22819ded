import type { CardApi } from '../cardApi';
import { createTickerStore } from './tickerStore';
import { createVoskStarStore } from './voskStarStore';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);

/** The service knows every symbol but "NONE", and answers after the given time. */
function tickerStore(delayMs = 0) {
  const getTickers = jest.fn(async (list: string) => {
    if (delayMs) await new Promise((resolve) => setTimeout(resolve, delayMs));
    return list.split(',').flatMap((symbol) => (symbol === 'NONE' ? [] : { symbol, market: 'US' }));
  });
  const getLatestTick = jest.fn<ReturnType<CardApi['getLatestTick']>, []>();
  const asked = () => getTickers.mock.calls.flat();
  return { ...createTickerStore({ getTickers, getLatestTick }).useTickerStore.getState(), asked, getLatestTick };
}

test('a fixed window gathers the symbols, and one in flight is not asked for again', async () => {
  const { getTickerRecord, peekTickerRecord, isLoading, asked } = tickerStore(500);
  getTickerRecord('AAPL');
  peekTickerRecord('NVDA');
  await pass(999);
  for (const symbol of [' TSLA', 'AAPL', 'TSLA']) getTickerRecord(symbol);
  expect([asked(), isLoading('AAPL')]).toEqual([[], false]);

  await pass(1);
  expect([asked(), isLoading(' TSLA')]).toEqual([['AAPL,TSLA'], true]);
  for (const symbol of ['AAPL', 'MSFT']) getTickerRecord(symbol);
  await pass(1000);
  expect(asked()).toEqual(['AAPL,TSLA', 'MSFT']);
  expect([getTickerRecord(' TSLA')?.ticker.symbol, isLoading('TSLA')]).toEqual(['TSLA', false]);
});

test.each([
  ['AAPL', 600_000, 1],
  ['AAPL', 600_001, 2],
  ['NONE', 59_999, 1],
  ['NONE', 60_000, 2],
])('%s read again after %i ms makes %i requests in all', async (symbol, ageMs, requests) => {
  const { getTickerRecord, asked } = tickerStore();
  getTickerRecord(symbol);
  await pass(1000 + ageMs);
  expect(asked()).toHaveLength(1);
  getTickerRecord(symbol);
  await pass(1000);
  expect(asked()).toHaveLength(requests);
});

test('the latest tick is fetched once at a time, and an empty answer keeps the one before', async () => {
  const { fetchLatest, getLatest, isLoading, getLatestTick } = tickerStore();
  getLatestTick.mockResolvedValueOnce({ tradePrice: 1 }).mockResolvedValueOnce(null);
  const fetches = [fetchLatest('AAPL', 'US'), fetchLatest(' AAPL', 'US')];
  expect([getLatestTick.mock.calls, isLoading('AAPL')]).toEqual([[['AAPL', 'US']], true]);
  await Promise.all(fetches);
  await fetchLatest('AAPL', 'US');
  expect([getLatest('AAPL'), isLoading('AAPL')]).toEqual([{ tradePrice: 1 }, false]);
});

test('after a failed call a trader counts as failed for a minute, unless an old record is held', async () => {
  const log = jest.spyOn(console, 'error').mockImplementation(() => {});
  const getVoskStarList = () => {
    throw new Error('no data source');
  };
  const { getVoskStar, setVoskStar, isFailed } = createVoskStarStore({ getVoskStarList }).getState();
  const old = { timestamp: Date.now() - 3_600_001, user: { userId: '7' } };
  setVoskStar('7', old);
  expect([getVoskStar('7'), getVoskStar('8')]).toEqual([undefined, undefined]);

  await pass(1000);
  expect([getVoskStar('7'), isFailed('7'), isFailed('8')]).toEqual([old, false, true]);
  await pass(60_000);
  expect(isFailed('8')).toBe(false);
  expect(log).toHaveBeenCalledTimes(1);
  log.mockRestore();
});
