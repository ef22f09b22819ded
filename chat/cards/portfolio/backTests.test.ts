import { createHash } from 'node:crypto';

import { pause } from '@/service/utils/pause';
import { useAuthStore } from '@/session/authStore';

import { ensureBackTestData, generatePortfolioStrategyId } from './backTests';
import { returnText, weightText } from './percentTexts';

const portfolioDetails = [
  { symbol: 'ABC', percentage: 0.6 },
  { symbol: 'XYZ', percentage: 0.4 },
];
const request = { userId: 'u', strategyId: 's', timeframe: '1year', portfolioDetails };

test('the strategy id follows from the block and the holdings', () => {
  const md5 = (text: string) => createHash('md5').update(text).digest('hex');
  expect(generatePortfolioStrategyId('b1', portfolioDetails)).toBe(md5(`b1${md5('STRATEGYID,ABC:0.6,XYZ:0.4')}`));
});

test.each([
  ['is there', 1, 0, 0],
  ['is found by the third poll', 4, 1, 6000],
  ['never comes', 16, 1, 30_000],
])('a back-test that %s takes %i reads and %i creations', async (_, reads, creations, waitMs) => {
  jest.useFakeTimers({ now: 0 });
  const found = reads < 16 ? { profitPercent: 0.1, points: [] } : null;
  const getBackTest: jest.Mock = jest.fn(async () => (getBackTest.mock.calls.length === reads ? found : null));
  const createBackTests = jest.fn(async () => false);
  const flow = ensureBackTestData({ ...request, getBackTest, createBackTests });
  await jest.runAllTimersAsync();
  expect([await flow, getBackTest.mock.calls.length, createBackTests.mock.calls.length, Date.now()]).toEqual([
    found,
    reads,
    creations,
    waitMs,
  ]);
  jest.useRealTimers();
});

test.each([
  ['the first read', 50, ['read']],
  ['the creation', 150, ['read', 'create']],
  ['a wait', 1000, ['read', 'create']],
  ['the poll that finds it', 2250, ['read', 'create', 'read']],
])('when somebody else signs in during %s, nothing more is sent and nothing is given', async (_, atMs, expected) => {
  jest.useFakeTimers();
  useAuthStore.setState({ userId: 'u' });
  const calls: string[] = [];
  async function answer<Reply>(call: string, reply: Reply) {
    calls.push(call);
    await pause(100);
    return reply;
  }
  const flow = ensureBackTestData({
    ...request,
    getBackTest: () => answer('read', calls.length > 0 ? { profitPercent: 0.1, points: [] } : null),
    createBackTests: () => answer('create', true),
  });
  await jest.advanceTimersByTimeAsync(atMs);
  useAuthStore.setState({ userId: 'another' });
  await jest.runAllTimersAsync();
  expect([await flow, calls]).toEqual([null, expected]);
  jest.useRealTimers();
});

test('percentages are exact', () => {
  expect([0.1234, -0.05, 0, 0.01005, undefined, 'n/a'].map(returnText)).toEqual([
    '+12.34%',
    '-5.00%',
    '0.00%',
    '+1.01%',
    '--',
    '--',
  ]);
  expect([0.07, 0.075, 0.3333, 1, 0, null].map(weightText)).toEqual(['7%', '7.5%', '33.33%', '100%', '--', '--']);
});
