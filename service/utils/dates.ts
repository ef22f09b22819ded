import 'dayjs/locale/zh-cn';
import 'dayjs/locale/zh-tw';

import dayjs, { type Dayjs } from 'dayjs';
import localeData from 'dayjs/plugin/localeData';
import utc from 'dayjs/plugin/utc';

dayjs.extend(utc);
dayjs.extend(localeData);

/** Milliseconds since 1970, a date, or a text; without a zone, a text means the device's time. */
type TimeValue = number | string | Date | null | undefined;

type PublicTime = { type: 'full' | 'minutes' | 'hours' | 'monthAndDay'; text: string };

const NEW_YORK = 'America/New_York';
const HONG_KONG = 'Asia/Hong_Kong';
const FULL_TIME = 'YYYY-MM-DD HH:mm:ss';
const MINUTE_MS = 60_000;
const HOUR_MS = 3_600_000;

const LIBRARY_LOCALES: Record<string, string> = { 'zh-Hans': 'zh-cn', 'zh-Hant': 'zh-tw' };

/** The date library's name for an app locale. */
export const transformLocale = (locale?: string | null) => (locale ? (LIBRARY_LOCALES[locale] ?? locale) : 'en');

/**
 * The wall clock of another zone, as a date whose fields read like that clock. The date library's own
 * conversion reads dates back from text, which the phone's JavaScript engine cannot do.
 */
function wallClock(value: TimeValue, timeZone: string): Dayjs {
  const time = dayjs(value);
  if (!time.isValid()) return time;
  const parts = new Intl.DateTimeFormat('en-US', {
    timeZone,
    hourCycle: 'h23',
    year: 'numeric',
    month: 'numeric',
    day: 'numeric',
    hour: 'numeric',
    minute: 'numeric',
    second: 'numeric',
  }).formatToParts(time.toDate());
  const part = (type: Intl.DateTimeFormatPartTypes) => Number(parts.find((entry) => entry.type === type)?.value);
  // Some engines write midnight as 24.
  const clock = [part('hour') % 24, part('minute'), part('second'), time.millisecond()] as const;
  return dayjs.utc(Date.UTC(part('year'), part('month') - 1, part('day'), ...clock));
}

export const transformDate = (value: TimeValue, format?: string | null, locale?: string | null) =>
  value
    ? dayjs(value)
        .locale(transformLocale(locale))
        .format(format || 'YYYY-MM-DD')
    : '-';

/** Short names, Sunday first. The locale then holds for all formatting that names none. */
export function getWeekdays(locale?: string | null): string[] {
  dayjs.locale(transformLocale(locale));
  return dayjs.weekdaysShort();
}

export function getMonthAndDay(value: TimeValue, locale?: string | null): string {
  if (!value) return '';
  return dayjs(value).format(locale === 'zh-Hans' || locale === 'zh-Hant' ? 'MM-DD' : 'MM/DD');
}

export function formatMonthYear(value: TimeValue, locale?: string | null): string {
  if (!value) return '';
  const language = transformLocale(locale);
  const isChinese = language === 'zh-cn' || language === 'zh-tw';
  return dayjs(value)
    .locale(language)
    .format(isChinese ? 'YYYY年M月' : 'MMM YYYY');
}

/** The name of the weekday; without a value, today's. */
export const getWeek = (value?: TimeValue, locale?: string | null) =>
  dayjs(value || undefined)
    .locale(transformLocale(locale))
    .format('dddd');

const isPast = (value: TimeValue) => dayjs().isAfter(dayjs(value));

/** Whether the value is of today. The day is the device's, whatever the name says. */
export const isSameDayNewYork = (value: TimeValue) => dayjs().isSame(dayjs(value), 'day');

export const isAfterNewYork = isPast;

export const transformNewYorkTime = (value: TimeValue, format: string) => wallClock(value, NEW_YORK).format(format);

/** The year that counts as current is New York's. */
export function formatNewYorkDateByYear(value: TimeValue, thisYear = 'MM/DD', otherYears = 'YYYY/MM/DD'): string {
  const time = wallClock(value, NEW_YORK);
  return time.format(time.year() === wallClock(Date.now(), NEW_YORK).year() ? thisYear : otherYears);
}

export const isAfterHKTime = isPast;
export const isAfterHongKongTime = isPast;

/** For finding out why a comparison with Hong Kong time went wrong. */
export const isAfterHongKongTimeConfig = (value: TimeValue) => ({
  nowServer: dayjs().format(FULL_TIME),
  nowHK: wallClock(Date.now(), HONG_KONG).format(FULL_TIME),
  timestampHK: dayjs(value).format(FULL_TIME),
  isAfter: isPast(value),
});

/** How long ago something was posted, in the coarsest unit that says enough; the empty text without a value. */
export function getPublicTime(value: TimeValue): PublicTime | '' {
  if (!value) return '';
  const now = dayjs();
  const time = dayjs(value).locale('en');
  if (!time.isSame(now, 'year')) return { type: 'full', text: time.format('YYYY-MM-DD HH:mm') };
  if (!time.isSame(now, 'day')) return { type: 'monthAndDay', text: time.format('MM-DD HH:mm') };
  const elapsed = now.valueOf() - time.valueOf();
  const hours = Math.floor(elapsed / HOUR_MS);
  return time.isSame(now, 'hour') || hours <= 0
    ? { type: 'minutes', text: String(Math.floor(elapsed / MINUTE_MS)) }
    : { type: 'hours', text: String(hours) };
}
