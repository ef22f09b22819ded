import type { NetInfoState } from '@react-native-community/netinfo';

type Flags = Pick<NetInfoState, 'isConnected' | 'isInternetReachable'>;

const mockNetInfo = {
  addEventListener: jest.fn<() => void, [(state: Flags) => void]>(),
  fetch: jest.fn<Promise<Flags>, []>(),
};
let mockIsPresent = true;

jest.mock('expo-linking', () => ({}));
jest.mock('expo-intent-launcher', () => ({}));
jest.mock('@react-native-community/netinfo', () => {
  if (!mockIsPresent) throw new Error('no native module');
  return { __esModule: true, default: mockNetInfo };
});

let network: typeof import('./network');
const state = (isConnected: boolean, isInternetReachable: boolean | null) =>
  mockNetInfo.addEventListener.mock.calls[0]![0]({ isConnected, isInternetReachable });

beforeEach(() => {
  mockIsPresent = true;
  mockNetInfo.addEventListener.mockReset();
  mockNetInfo.fetch.mockReset().mockReturnValue(new Promise(() => {}));
  jest.isolateModules(() => {
    network = require('./network');
  });
});

test('tells each subscriber what it asked for', () => {
  const changes = jest.fn();
  const reachable = jest.fn();
  const cameBack = jest.fn();
  network.subscribeNetworkReachability(changes);
  const unsubscribe = network.subscribeWhenReachable(reachable);
  network.initCacheReconnect(cameBack);
  expect([changes.mock.calls, reachable.mock.calls.length, cameBack.mock.calls.length]).toEqual([[[true]], 1, 0]);

  state(true, null);
  expect(network.getIsOnline()).toBe(false);
  state(true, true);
  state(true, true);
  expect([changes.mock.calls, reachable.mock.calls.length, cameBack.mock.calls.length]).toEqual([
    [[true], [false], [true]],
    2,
    1,
  ]);

  unsubscribe();
  state(false, false);
  state(true, true);
  expect([reachable.mock.calls.length, cameBack.mock.calls.length]).toEqual([2, 2]);
  expect([mockNetInfo.addEventListener.mock.calls.length, mockNetInfo.fetch.mock.calls.length]).toEqual([1, 1]);
});

test('a subscriber that joins during a change hears of it too', () => {
  const late = jest.fn();
  network.subscribeNetworkReachability((online) => {
    if (!online) network.subscribeNetworkReachability(late);
  });
  state(false, false);
  expect(late.mock.calls).toEqual([[false], [false]]);
});

test('a device without network state counts as online', () => {
  mockIsPresent = false;
  jest.resetModules();
  const warn = jest.spyOn(console, 'warn').mockImplementation(() => {});
  network = require('./network');
  expect([network.getIsOnline(), network.getIsOnline()]).toEqual([true, true]);
  expect(warn).toHaveBeenCalledTimes(1);
});

test('the probe takes any answer, but not silence', async () => {
  globalThis.fetch = jest.fn(async () => ({ status: 500 })) as unknown as typeof fetch;
  expect(await network.probeInternetAccess()).toBe(true);
  jest.useFakeTimers();
  globalThis.fetch = () => new Promise(() => {});
  const probe = network.probeInternetAccess();
  await jest.advanceTimersByTimeAsync(8000);
  expect(await probe).toBe(false);
  jest.useRealTimers();
});

test('where the device calls a line unreachable, the service itself is asked until it answers', async () => {
  jest.useFakeTimers();
  const refuse = () => Promise.reject(new TypeError('no route'));
  const ask = jest.fn(refuse);
  globalThis.fetch = ask as unknown as typeof fetch;
  network.getIsOnline();
  // At the start the same state is reported several times.
  for (let report = 0; report < 3; report += 1) state(true, false);
  await jest.advanceTimersByTimeAsync(20_000);
  expect([network.getIsOnline(), ask.mock.calls.length]).toEqual([false, 4]);
  ask.mockImplementation(async () => ({ status: 404 }) as never);
  await jest.advanceTimersByTimeAsync(20_000);
  expect([network.getIsOnline(), ask.mock.calls.length]).toEqual([true, 5]);
  jest.useRealTimers();
});
