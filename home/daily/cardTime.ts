import type { AppLocale } from '@/i18n/appLocale';
import { parseTime } from '@/service/utils/parseTime';

import { isZhCardLocale } from '../typography';

type CardTime = number | string | Date | null | undefined;

const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec'];

/** A time that is no date counts as absent. */
function readDate(time: CardTime): Date | undefined {
  const date = new Date(typeof time === 'string' ? parseTime(time) : (time ?? Number.NaN));
  return Number.isNaN(date.getTime()) ? undefined : date;
}

const twoDigits = (value: number) => String(value).padStart(2, '0');

/** The local day, such as "2025-03-05". */
export function formatDailyCardPushDate(time: CardTime): string | undefined {
  const date = readDate(time);
  return date && `${date.getFullYear()}-${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())}`;
}

/** The date under a card. `t` looks texts up in the namespace of the feed. */
export function formatCardTimeLabel(
  time: CardTime,
  locale: AppLocale,
  t: (key: string, values: { date: string }) => string,
  now: Date | number = Date.now(),
): string | undefined {
  const day = readDate(time);
  if (!day) return undefined;
  const date = isZhCardLocale(locale)
    ? `${day.getMonth() + 1}月${day.getDate()}日`
    : `${MONTHS[day.getMonth()]} ${day.getDate()}`;

  const today = new Date(now);
  const yesterday = new Date(today.getFullYear(), today.getMonth(), today.getDate() - 1);
  if (day.toDateString() === today.toDateString()) return t('dailyBrief.todayDate', { date });
  return day.toDateString() === yesterday.toDateString() ? t('dailyBrief.yesterdayDate', { date }) : date;
}
