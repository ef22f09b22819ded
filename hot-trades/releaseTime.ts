import { parseTime } from '@/service/utils/parseTime';
import { serverNow } from '@/service/utils/serverNow';

const TIME_KEYS = ['releaseTime', 'release_time', 'effectiveTime', 'effective_time'];
/** A smaller positive number counts seconds. */
const LEAST_MILLISECONDS = 10_000_000_000;
const ISO_DATE = /^(\d{4})-(\d\d)(?:-(\d\d)(?:T\d\d:\d\d(?::\d\d(?:\.\d+)?)?(?:Z|[+-]\d\d:?\d\d)?)?)?$/;

const finite = (value: number) => (Number.isFinite(value) ? value : undefined);

/** Left to themselves, engines find a date in almost any text, and in the 30th of February. */
function parseIsoDate(text: string): number | undefined {
  const [, year, month, day = '01'] = ISO_DATE.exec(text) ?? [];
  if (new Date(Date.UTC(Number(year), Number(month) - 1, Number(day))).getUTCDate() !== Number(day)) return undefined;
  return finite(parseTime(text.replace(/([+-]\d\d)(\d\d)$/, '$1:$2')));
}

/** Reads a number, the text of a number, or an ISO date. */
export function parseReleaseTimeMs(value: unknown): number | undefined {
  if (typeof value === 'number') return finite(value);
  const text = typeof value === 'string' ? value.trim() : '';
  return text ? (finite(Number(text)) ?? parseIsoDate(text)) : undefined;
}

/** A record without a usable time counts as released now. */
export function readReleaseTimeMs(record: Record<string, unknown>): number {
  const time = TIME_KEYS.map((key) => parseReleaseTimeMs(record[key])).find((each) => each !== undefined);
  if (time === undefined) return serverNow();
  return time > 0 && time < LEAST_MILLISECONDS ? time * 1000 : time;
}
