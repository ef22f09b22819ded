/*
 * Builds the short texts of the thinking card from counts, seconds and a locale. Each label hands
 * both wordings to one chooser, which takes Chinese for a locale that starts with "zh" and English
 * for everything else. Durations come formatted from the span helpers.
 */
import { formatDurationText } from './spans';

/** Fixed texts of the thinking card in its two languages. */
export const isZhLocale = (locale?: string | null) => Boolean(locale?.toLowerCase().startsWith('zh'));

const pick = (locale: string, chinese: string, english: string) => (isZhLocale(locale) ? chinese : english);

export function defaultThinkingSecondsLabel(seconds: number | undefined, locale: string): string {
  // Unknown seconds leave the bare word, while 0 still shows as "0s".
  const duration = formatDurationText(seconds);
  return pick(locale, '正在思考', 'Thinking') + (duration ? ` ${duration}` : '');
}

export function defaultThoughtForLabel(seconds: number | undefined, locale: string): string {
  // Unlike the running label, 0 is treated as unknown here, so a finished round does not claim a
  // thought of "0s".
  const duration = seconds && seconds > 0 ? formatDurationText(seconds) : undefined;
  return duration
    ? pick(locale, `已思考 ${duration}`, `Thought for ${duration}`)
    : pick(locale, '思考过程', 'Thought process');
}

export const defaultThinkingStreamLabel = (locale: string) => pick(locale, '正在处理', 'Processing');

export const defaultThinkingPreparingLabel = (locale: string) => pick(locale, '· 准备分析', '· Preparing');

export const formatMoreSourcesLabel = (count: number, locale: string) =>
  count > 0 ? pick(locale, `…另有 ${count} 条来源`, `…${count} more sources`) : '';

export function defaultThinkingMetaLabel(
  doneSteps: number,
  sourceCount: number,
  locale: string,
  { dataPoints = 0, news = 0 }: { dataPoints?: number; news?: number } = {},
): string {
  const pieces = [pick(locale, `${doneSteps} 步`, `${doneSteps} steps`)];
  if (dataPoints > 0) pieces.push(pick(locale, `${dataPoints} 项数据`, `${dataPoints} data points`));
  if (news > 0) pieces.push(pick(locale, `${news} 条新闻`, `${news} news`));
  // Sources fill in when neither data points nor news were added: 3 steps, 5 sources and 12 data
  // points give "· 3 steps · 12 data points".
  if (pieces.length === 1 && sourceCount > 0)
    pieces.push(pick(locale, `${sourceCount} 条来源`, `${sourceCount} sources`));
  return `· ${pieces.join(' · ')}`;
}

export const resultCountLabel = (count: number, locale: string) =>
  pick(locale, `${count} 条结果`, count === 1 ? '1 result' : `${count} results`);

export const newsCountLabel = (count: number, locale: string) =>
  pick(locale, `${count} 条新闻`, count === 1 ? '1 news item' : `${count} news items`);

export const detailsLabel = (locale: string) => pick(locale, '查看详情', 'Details');
