import { isWithin, remainingMs } from './isWithin';
import { parseTime } from './parseTime';
import { learnServerTime, serverNow } from './serverNow';

const NOW = Date.parse('2026-03-01T12:00:00Z');
const HOUR_MS = 3_600_000;
const DAY_MS = 24 * HOUR_MS;

beforeEach(() => jest.useFakeTimers({ now: NOW }));

test.each([
  ['just now', 0, true],
  ['almost a minute ago', 59_999, true],
  ['a minute ago', 60_000, false],
  ['an hour ago', HOUR_MS, false],
  ['before the clock was set back by a minute', -60_000, false],
  ['before the clock was set back by a day', -DAY_MS, false],
])('a wait of a minute that began %s', (_, passed, isRunning) => {
  expect(isWithin(NOW - passed, 60_000)).toBe(isRunning);
  expect(remainingMs(NOW - passed, 60_000)).toBe(isRunning ? 60_000 - passed : 0);
});

test.each([-DAY_MS, -HOUR_MS, -60_000, 60_000, HOUR_MS, DAY_MS])(
  'a reply tells the time to a clock that is off by %d ms',
  (error) => {
    jest.setSystemTime(NOW + error);
    learnServerTime(new Date(NOW).toUTCString(), Date.now() - 200);
    expect(Math.abs(serverNow() - NOW)).toBeLessThanOrEqual(1200);
  },
);

test('replies that agree with the clock leave it alone, however slow they are', () => {
  learnServerTime(new Date(NOW).toUTCString(), NOW);
  const first = serverNow() - Date.now();
  jest.setSystemTime(NOW + 40_000);
  learnServerTime(new Date(NOW + 7000).toUTCString(), NOW + 1000);
  learnServerTime(undefined, NOW);
  learnServerTime('soon', NOW);
  expect(serverNow() - Date.now()).toBe(first);
});

test.each([
  ['2026-03-05', '2026-03-05T00:00'],
  ['2026-03', '2026-03-01T00:00'],
  ['2026-03-05T10:00:00Z', '2026-03-05T10:00:00Z'],
])('%s is read as %s', (text, time) => {
  const zone = process.env.TZ;
  process.env.TZ = 'America/New_York';
  expect(parseTime(text)).toBe(Date.parse(time));
  process.env.TZ = zone;
});
