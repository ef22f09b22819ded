import {
  formatMonthYear,
  formatNewYorkDateByYear,
  getMonthAndDay,
  getPublicTime,
  getWeek,
  getWeekdays,
  isAfterHongKongTimeConfig,
  transformDate,
  transformNewYorkTime,
} from './dates';

const at = (month: number, day: number, hour = 12, minute = 0, year = 2026) =>
  new Date(year, month - 1, day, hour, minute);

beforeEach(() => {
  jest.useFakeTimers({ now: at(5, 20, 15, 10) });
});
afterEach(() => {
  jest.useRealTimers();
});

test('dates follow the language', () => {
  const march = at(3, 1, 9, 0, 2025);
  expect(['zh-Hans', 'zh-Hant', 'zh-cn', 'en', undefined].map((locale) => formatMonthYear(march, locale))).toEqual([
    '2025年3月',
    '2025年3月',
    '2025年3月',
    'Mar 2025',
    'Mar 2025',
  ]);
  expect(['zh-Hans', 'zh-cn', 'en'].map((locale) => getMonthAndDay(march, locale))).toEqual([
    '03-01',
    '03/01',
    '03/01',
  ]);
  expect([transformDate(march), transformDate(march, 'MMM', 'zh-Hans'), transformDate(0)]).toEqual([
    '2025-03-01',
    '3月',
    '-',
  ]);
  expect([getWeek(undefined, 'en'), getWeek(march, 'zh-Hans')]).toEqual(['Wednesday', '星期六']);
  expect([formatMonthYear(null), getMonthAndDay('')]).toEqual(['', '']);
  expect(getWeekdays('zh-Hant')[0]).toBe('週日');
  expect(getWeekdays('en')).toEqual(['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat']);
});

test('New York and Hong Kong have clocks and years of their own', () => {
  const newYear = Date.UTC(2026, 0, 1, 4, 59, 30);
  expect(transformNewYorkTime(newYear, 'YYYY-MM-DD HH:mm:ss')).toBe('2025-12-31 23:59:30');
  expect(transformNewYorkTime(Date.UTC(2026, 6, 1, 4), 'DD HH:mm')).toBe('01 00:00');
  expect([newYear, newYear + 60_000].map((time) => formatNewYorkDateByYear(time))).toEqual(['2025/12/31', '01/01']);

  jest.setSystemTime(Date.UTC(2026, 4, 20, 16, 30));
  expect(isAfterHongKongTimeConfig(newYear)).toMatchObject({ nowHK: '2026-05-21 00:30:00', isAfter: true });
});

test.each([
  ['half an hour ago, across the hour', at(5, 20, 14, 40), { type: 'minutes', text: '30' }],
  ['59 minutes ago', at(5, 20, 14, 11), { type: 'minutes', text: '59' }],
  ['90 minutes ago', at(5, 20, 13, 40), { type: 'hours', text: '1' }],
  ['later today', at(5, 20, 17, 10), { type: 'minutes', text: '-120' }],
  ['yesterday', at(5, 19, 23, 50), { type: 'monthAndDay', text: '05-19 23:50' }],
  ['last year', at(12, 31, 8, 5, 2025), { type: 'full', text: '2025-12-31 08:05' }],
  ['no time', 0, ''],
])('%s', (_, value, shown) => {
  expect(getPublicTime(value)).toEqual(shown);
});
