/*
 * Checks the clients against one mocked request function, with no network. A large table compares
 * the exact request that an operation sends; the later tests cover path builders, rejected
 * addresses, fallbacks, merged order lists and the persona client. The mock is shared and reset
 * before each test, so a test that needs another reply queues it before it calls the client.
 */
import { getApiUrl, getApiUrlVelta, getVeltaUrl } from '@/service/appEnv';
import type { ApiCall, ApiRequest } from '@/service/requestTypes';

import { BotPathApi } from './BotPathApi';
import { BotV2Api } from './BotV2Api';
import { EarningApi } from './EarningApi';
import { OptionsApi, StockApi, TickerApi } from './marketData';
import { TransferApi } from './masterAccount';
import { FeedApi, HotNewsApi } from './news';
import { OrderApi, OrderMakeApi, PendingOrdersApi } from './orders';
import { AnalyticApi, LoyaltyApi } from './promotion';
import { AiPortfolioApi, AiStrategyV2Api, VoskStarApi } from './strategies';
import { VeltaPersonaApi } from './VeltaPersonaApi';
import { WatchlistApi } from './WatchlistApi';

const BASE = getApiUrl('development');
/**
 * Typed loosely so that tests can answer with malformed replies, such as a code given as text;
 * `request` is the same function under the type that clients expect.
 */
const service = jest.fn<Promise<unknown>, [ApiCall]>();
const request = service as ApiRequest;
/**
 * Fits clients built from an environment and a request function. `HotNewsApi` and `AnalyticApi`
 * take a base address instead and are built by hand in the table.
 */
const make = <Client>(Kind: new (env: 'development', request: ApiRequest) => Client) =>
  new Kind('development', request);
/**
 * Keeps expected failures out of the test output and records them for the check on the logged
 * text. `beforeEach` does not reset this spy, so its calls pile up across tests.
 */
const logged = jest.spyOn(console, 'error').mockImplementation(() => {});

// `mockReset` also drops replies that an earlier test queued but did not use. The default
// afterwards is a success with an empty list.
beforeEach(() => service.mockReset().mockResolvedValue({ code: 200, data: [] }));

// A row holds the method and path, the call, and the further fields of the request, if there are
// some. Near-equal rows pin down differences: `BRK/B` keeps its slash in `StockApi` but becomes
// `BRK%2FB` in `TickerApi`. Other rows guard values that are easily lost, such as limit 0 and
// transfer type 0.
test.each<[string, () => unknown, Partial<ApiCall>?]>([
  ['GET /ticker/api/markets/US/ticks/BRK/B/latest', () => make(StockApi).getLatestTick('BRK/B', 'US')],
  ['GET /ticker/api/markets/US/ticks/BRK%2FB/latest', () => make(TickerApi).getLatestTick('BRK/B', 'US')],
  ['GET /ticker/api/chart/US/AAPL?span=1d', () => make(TickerApi).getChart('AAPL', 'US', '1d')],
  [
    'POST /ticker/api/v2/options/ferrixs/A%20B?limit=20&needWeeklyQuote=false&cursor=c%2B',
    () => make(OptionsApi).getSymbolFerrixs({ symbol: 'A B', limit: 20, cursor: 'c+', call: true }),
    { data: { call: true } },
  ],
  [
    'GET /public/news/articles?locale=en&limit=0',
    () => new HotNewsApi(BASE, request).getArticlesList({ locale: 'en', limit: 0, symbols: '' }),
  ],
  [
    'PATCH /portfolio/api/products/users/7/orders/9',
    () => make(EarningApi).changeFundRolling(7, 9, true, 'n'),
    { data: { rolling: true }, headers: { nonce: 'n' } },
  ],
  [
    'GET /portfolio/api/users/7/orders?tab=1&filled=false&daysBeyond=false&limit=30',
    () => make(OrderApi).getOrderList(7, 1),
  ],
  [
    'GET /portfolio/api/users/7/orders?tab=1&filled=true&daysBeyond=false&limit=5&cursor=c',
    () => make(OrderApi).getOrderList(7, 1, true, false, 'c', 5),
  ],
  ['DELETE /portfolio/api/algoOrders/9', () => make(OrderApi).cancelOrder(9, true)],
  [
    'GET /portfolio/api/users/7/quantities?symbol=A+B&market=US&price=1.5&side=0',
    () => make(OrderMakeApi).getMaxOrderableQuantity(7, 'A B', 1.5, 'US', 0, false),
  ],
  [
    'GET /masterAccount/api/masterAccounts/transfers?limit=10&transferType=0',
    () =>
      make(TransferApi).fetchTransferRecordInfinite(make(TransferApi).getTransferRecordQuery({ type: 0, status: -1 })),
  ],
  [
    'GET /social/api/strategies?filter=ALL&sort=FOLLOWERS&asc=true&limit=10',
    () => make(AiStrategyV2Api).getAiStrategies({ filter: 'ALL', sort: 'FOLLOWERS' }),
    { headers: { language: 'en' } },
  ],
  [
    'POST /promotion/api/users/7/loyalties?limit=1000&cursor=',
    () => make(LoyaltyApi).getUserLoyalties({ userId: 7, cursor: '' }),
    { data: [] },
  ],
  [
    'POST /analytic/api/ads',
    () => new AnalyticApi(BASE, request).saveAds({ clientId: ' c ' }),
    { data: { adId: '', clientId: 'c' } },
  ],
  ['GET /bot/api/chats?limit=0', () => make(BotV2Api).getHistory('', 0)],
  ['DELETE /bot/api/chats/a%2F..%3F?veltaMode=pro', () => make(BotV2Api).deleteChat('a/..?', 'pro')],
  ['GET /bot/api/chats/notification-events?veltaMode=pro', () => make(BotV2Api).listNotificationEvents()],
  ['GET /velta/api/users/0/daily/trending', () => make(BotV2Api).getSuggestion(), { headers: { language: 'en' } }],
])('%s', async (line, call, extras = {}) => {
  await call();
  // The split works because paths in the table contain no raw space; a space in an argument shows
  // up as `%20` or `+`.
  const [method, path] = line.split(' ');
  // Comparing the whole list of calls also proves that exactly one request was sent. `toEqual`
  // ignores fields that are undefined, so an absent `data` and an undefined one count as equal.
  expect(service.mock.calls).toEqual([[{ method, url: BASE + path, ...extras }]]);
});

test('path builders make no request', async () => {
  expect(new FeedApi('development').getFeeds().getPath(5, 'c')).toBe(`${BASE}/news/api/users/0/feeds?limit=5&cursor=c`);
  expect(new BotPathApi('development', 'velta').abortBlock().getPath('c', 'b')).toBe(
    `${getVeltaUrl('development')}/bot/api/chats/c/blocks/b/abort`,
  );
  const lists = new WatchlistApi('development');
  expect(lists.getWatchlistDetail().getPath(3)).toBe(`${BASE}/watchlist/api/watchlist/3`);
  await expect(lists.getMyWatchLists(1, 1)).rejects.toThrow('Request instance is not initialized');
  await expect(lists.adjustWatchList(3, {})).rejects.toThrow('Request instance is not initialized');
});

test('the token goes to no address that a caller or an id has bent', async () => {
  // The address begins with the text of `BASE` but goes on with the host name, so a comparison of
  // the bare prefix would let it through.
  await expect(make(OrderApi).fetchOrderListInfinite(`${BASE}.evil.test/orders`)).rejects.toThrow();
  // As a path segment `..` would be resolved away together with the segment before it, and the
  // request would land on another endpoint.
  await expect(make(BotV2Api).getChatHistoryMessage('..')).rejects.toThrow();
  expect(service).not.toHaveBeenCalled();
});

// These are the ways a guarded read can fail: a code other than 200, a 200 that is a text and so
// fails the strict comparison, and a rejected request.
test.each<[string, () => Promise<unknown>]>([
  ['a business code', async () => ({ code: 500, message: 'no' })],
  ['200 as a text', async () => ({ code: '200', data: [1] })],
  ['no reply', () => Promise.reject(new Error('offline'))],
])('guarded reads give their fallback for %s', async (_, reply) => {
  service.mockImplementation(reply);
  // The three calls have different fallbacks, an empty list, false and null, so a shared default
  // would not pass.
  expect(await make(StockApi).getTickers('AAPL')).toEqual([]);
  expect(await make(AiPortfolioApi).createBackTests({ userId: 7, testId: 't', symbols: [] })).toBe(false);
  expect(await make(OrderApi).cancelEarnOrder(7, 9)).toBeNull();
  // The cancellation ran last, so the latest log entry must carry its failure text as first
  // argument.
  expect(logged.mock.lastCall?.[0]).toBe('Failed to cancel order:');
});

test('star traders come with ids as texts', async () => {
  service
    .mockResolvedValueOnce({ code: 200, data: [{ userId: 101, name: 'Ann' }] })
    .mockResolvedValueOnce({ code: 200 });
  // Trader 102 is asked for but missing from the reply, and the result simply lacks it. The second
  // reply has no `data` at all and must still give an empty list.
  expect(await make(VoskStarApi).getVoskStarList([101, 102])).toEqual([{ userId: '101', name: 'Ann' }]);
  expect(await make(VoskStarApi).getVoskStarList([101])).toEqual([]);
});

test('unfilled orders of both kinds make one list', async () => {
  const combined = () => make(PendingOrdersApi).fetchAllUnfilledStockAndOptionOrdersCombined('AAPL');
  service
    .mockResolvedValueOnce({ code: 200, data: [{}, { createTime: 5 }] })
    .mockResolvedValueOnce({ code: 200, data: [{ createTime: 9 }] });
  // The merged list runs from the newest to the oldest: 9 from the second reply, then 5 from the
  // first. The order without a `createTime` goes to the end.
  expect((await combined()).data).toEqual([{ createTime: 9 }, { createTime: 5 }, {}]);
  service.mockResolvedValueOnce({ code: 500 });
  // One failed reply is enough to be returned unchanged in place of a list.
  expect(await combined()).toEqual({ code: 500 });
  // A rejection that is not an `Error` must not have its `message` copied, so the general text
  // appears in the result.
  service.mockRejectedValueOnce({ message: 'a reply, not an error' });
  expect(await combined()).toEqual({
    code: -1,
    message: 'Failed to fetch combined unfilled orders: An unknown error occurred',
    data: [],
  });
});

test('the persona client maps languages, needs a user and marks each change', async () => {
  const persona = make(VeltaPersonaApi);
  // A single blank is trimmed to nothing and counts as no user.
  await expect(persona.getUserProfile(' ')).rejects.toThrow('getUserProfile: userId is required');
  await persona.getFeed({ locale: 'ko', limit: 10 });
  await persona.getArticleDetail('a 1', 'zh-Hans');
  await persona.getArticleShareDataSSR(1, 'zh-Hans');
  // The feed falls back to `en` for `ko`. The article keeps `zh-Hans`, while the share data turns
  // it into `zh_hans` and uses the absolute server address instead of the proxy path.
  expect(service.mock.calls.map(([{ url }]) => url)).toEqual([
    '/api/velta-persona/public/velta/feed?locale=en&limit=10',
    '/api/velta-persona/public/news/articles/a%201?locale=zh-Hans',
    `${getApiUrlVelta('development')}/public/velta/articles/1/share-data?locale=zh_hans`,
  ]);

  // `mockClear` forgets the recorded calls but keeps the default reply, so the keys below come
  // from the three favourites alone.
  service.mockClear();
  for (const key of [undefined, '', 'mine']) await persona.addFavorite(42, 1, key);
  const keys = service.mock.calls.map(([{ headers }]) => headers?.['Idempotency-Key']);
  // Three different keys show that undefined and the empty text each got a generated key of their
  // own.
  expect(new Set(keys).size).toBe(3);
  expect(keys[2]).toBe('mine');
});
