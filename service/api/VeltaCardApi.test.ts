/*
 * Checks the card client against a mocked request function: which addresses it builds, which
 * arguments it refuses, and what each kind of reply turns into. The mock's replies are set per
 * test, and its recorded calls show what would have been sent.
 */
import type { ApiCall } from '../requestTypes';
import { VeltaCardApi } from './VeltaCardApi';

const answer = jest.fn<Promise<unknown>, [ApiCall]>();
const api = new VeltaCardApi('production', answer as <T>(call: ApiCall) => Promise<T>);
const paths = () => answer.mock.calls.map(([{ url }]) => url.replace(api.baseUrl, ''));

beforeEach(() => {
  // The reset also removes a reply set by an earlier test, so each one starts from a successful
  // reply without data.
  answer.mockReset().mockResolvedValue({ code: 200, data: null });
});

test('arguments from answer texts stay in their place', async () => {
  await api.getTickers('AAPL,BRK/B,A B?#');
  await api.getLatestTick('AAPL', 'US/../x');
  await api.getVoskStarList([7, '9&a=1']);
  await api.getVoskStarList([]);
  expect(paths()).toEqual([
    '/bot/ticker/api/tickers/AAPL,BRK/B,A%20B%3F%23',
    '/bot/ticker/api/markets/US%2F..%2Fx/ticks/AAPL/latest',
    '/bot/social/api/voskStar/list?userIds=7&userIds=9%26a%3D1',
    '/bot/social/api/voskStar/list?',
  ]);

  // Forgets the calls made above, so that the last check counts the refused arguments alone.
  answer.mockClear();
  expect([await api.getTickers('../orders'), await api.getOption('..'), await api.getOrderDetail('..')]).toEqual([
    [],
    null,
    { status: 'failed' },
  ]);
  expect(answer).not.toHaveBeenCalled();
});

// The values are those of `getTickers`, `getBackTest` and `createBackTests`, in that order. An
// empty array still counts as success for the last one, since it is truthy, while `false` does
// not.
test.each([
  [{ code: 200, data: [] }, [[], [], true]],
  [{ code: 200, data: false }, [[], false, false]],
  [{ code: 500, data: [1] }, [[], null, false]],
  ['no JSON', [[], null, false]],
  [new Error('offline'), [[], null, false]],
])('a reply of %j never rejects', async (reply, values) => {
  // Throwing inside the function creates a fresh rejection for each of the three calls.
  answer.mockImplementation(async () => {
    if (reply instanceof Error) throw reply;
    return reply;
  });
  expect([
    await api.getTickers('A'),
    await api.getBackTest(1, 2, '1week'),
    await api.createBackTests(1, 2, []),
  ]).toEqual(values);
});

test('star traders have text ids', async () => {
  answer.mockResolvedValue({ code: 200, data: [{ userId: 7, name: 'Trader 7' }] });
  expect(await api.getVoskStarList([7])).toEqual([{ userId: '7', name: 'Trader 7' }]);
});

// The account code must be recognised as text or number, and in a resolved reply as well as in a
// rejection.
test.each([
  ['resolves', { code: 200, data: { symbol: 'AAPL' } }, { status: 'ok', order: { symbol: 'AAPL' } }],
  ['resolves', { code: 200 }, { status: 'failed' }],
  ['resolves', { code: '1600006', message: '' }, { status: 'unavailable' }],
  ['rejects', { code: 1600006, message: 'moved' }, { status: 'unavailable', message: 'moved' }],
  ['rejects', 'Bad gateway', { status: 'failed' }],
])('an order whose call %s with %j', async (how, reply, result) => {
  answer.mockImplementation(() => (how === 'resolves' ? Promise.resolve(reply) : Promise.reject(reply)));
  expect(await api.getOrderDetail(1001)).toEqual(result);
  expect(answer.mock.calls[0]![0].expectedErrorCodes).toEqual([1600006]);
});
