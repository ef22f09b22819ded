import { isZhCardLocale } from '@/home/typography';
import type { AppLocale } from '@/i18n/appLocale';

const DAY_MS = 86_400_000;
const DATE_SHOWN_AFTER_DAYS = 10;

interface PostTimeOptions {
  locale: AppLocale;
  t: (key: string, values: Record<string, unknown>) => string;
  nowMs?: number;
}

const twoDigits = (value: number) => String(value).padStart(2, '0');
const clockTime = (time: Date) => `${twoDigits(time.getHours())}:${twoDigits(time.getMinutes())}`;
const monthAndDay = (time: Date) => `${twoDigits(time.getMonth() + 1)}-${twoDigits(time.getDate())}`;
const fullDate = (time: Date) => `${time.getFullYear()}-${monthAndDay(time)}`;
const midnightBefore = (time: Date) => new Date(time).setHours(0, 0, 0, 0);

/** "2024-03-07 09:05" */
export function formatLocalDateTime(timeMs: number): string {
  const time = new Date(Math.floor(timeMs));
  return `${fullDate(time)} ${clockTime(time)}`;
}

/** Between days the calendar decides; the elapsed time counts only within today. */
export function formatPostTimeInterval(releaseTimeMs: number, options: PostTimeOptions): string {
  const { locale, t, nowMs = Date.now() } = options;
  const release = new Date(Math.floor(releaseTimeMs / 1000) * 1000);
  if (!Number.isFinite(releaseTimeMs) || Number.isNaN(release.getTime())) return '';
  const seconds = (nowMs - release.getTime()) / 1000;
  if (seconds < 0) return formatLocalDateTime(releaseTimeMs);

  const say = (key: string, values = {}) => t(`postTime.${key}`, { ns: 'feed', ...values });
  const now = new Date(nowMs);
  // Rounded, because a day on which the clocks change has 23 or 25 hours.
  const day = Math.round((midnightBefore(now) - midnightBefore(release)) / DAY_MS);
  if (day === 0) {
    if (seconds < 60) return say('lessThan1Minute');
    if (seconds < 3600) return say('lessThan60Minute', { minute: Math.floor(seconds / 60) });
    return say('lessThan1Day', { hour: Math.floor(seconds / 3600) });
  }
  if (day === 1) return say('lessThan2Day', { date: clockTime(release) });
  if (day < DATE_SHOWN_AFTER_DAYS) return say('lessThan10Day', { day });
  if (release.getFullYear() !== now.getFullYear()) return fullDate(release);
  if (isZhCardLocale(locale)) return monthAndDay(release);
  return `${twoDigits(release.getDate())}/${twoDigits(release.getMonth() + 1)}`;
}
