import type { BotMessageBlock } from '../blocks';

/** Milliseconds since the epoch. An end of null means that the span is still open. */
export interface TimeSpan {
  startTime?: number | null;
  endTime?: number | null;
}

export const isValidTime = (time: unknown): time is number =>
  typeof time === 'number' && Number.isFinite(time) && time > 0;

/** From the earliest start to the latest end; open while one of the started spans is. */
export function mergeSpans(spans: readonly (TimeSpan | null | undefined)[]): TimeSpan | undefined {
  const known = spans.filter((span) => span != null);
  const starts = known.map(({ startTime }) => startTime).filter(isValidTime);
  if (starts.length === 0) return undefined;
  const ends = known.map(({ endTime }) => endTime).filter(isValidTime);
  const isOpen = known.some(({ startTime, endTime }) => isValidTime(startTime) && !isValidTime(endTime));
  return { startTime: Math.min(...starts), endTime: isOpen || ends.length === 0 ? null : Math.max(...ends) };
}

type BlockTimes = Pick<BotMessageBlock, 'processStartTime' | 'createTime'>;

export const hasProcessStarted = (block?: BlockTimes | null) => isValidTime(block?.processStartTime);

export const resolveThinkingStartTime = (block?: BlockTimes | null): number | undefined =>
  [block?.processStartTime, block?.createTime].find(isValidTime);

/** "42s", "2m 05s"; minutes do not become hours. */
export function formatDurationText(seconds?: number | null): string | undefined {
  if (typeof seconds !== 'number' || !Number.isFinite(seconds)) return undefined;
  const whole = Math.max(0, Math.floor(seconds));
  if (whole < 60) return `${whole}s`;
  return `${Math.floor(whole / 60)}m ${String(whole % 60).padStart(2, '0')}s`;
}
