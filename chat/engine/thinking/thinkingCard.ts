/*
 * Turns one resolved round of a message into the data that a thinking card draws. The items of the
 * round are walked in their order: thinking text becomes notes, and tool rows become steps with a
 * short label worked out from their summary or sources. A second pass over the tool rows gives the
 * totals and the progress. The live line and the waiting label are present while the round runs
 * and absent afterwards. The hooks and labels of the card are exported from here as well, so that
 * a component can import them from one place.
 */
import { isRecord, parseJson } from '@/service/utils/unknownValues';

import { isBlank } from '../blocks';
import type { MessageRound } from './messageRounds';
import { defaultThinkingStreamLabel, detailsLabel, newsCountLabel, resultCountLabel } from './thinkingLabels';
import type { ToolProcessViewItem } from './toolProcess';

export * from './thinkingHooks';
export * from './thinkingLabels';

/** One tool step as the card shows it. */
export interface ThinkingStepView extends Pick<
  ToolProcessViewItem,
  'id' | 'title' | 'status' | 'sources' | 'summary' | 'carousel'
> {
  metaLabel?: string;
}

export type ThinkingCardNode =
  { kind: 'note'; id: string; text: string } | { kind: 'step'; id: string; step: ThinkingStepView };

export interface ThinkingCardModel {
  nodes: ThinkingCardNode[];
  stepCount: number;
  /**
   * Steps that are no longer running; a failed step counts here too.
   */
  doneStepCount: number;
  totalSourceCount: number;
  totalDataPoints: number;
  totalNews: number;
  /** Between 0 and 1. */
  progressTarget: number;
  /** The sentence that is being thought. */
  liveLine?: string;
  waitingLabel?: string;
}

/** A step lists this many sources before it counts the rest. */
export const MAX_VISIBLE_SOURCES = 8;

const LIVE_LINE_LENGTH = 40;
const RESULT_LIST_KEYS = ['results', 'items', 'list', 'data', 'news', 'articles', 'sources'];
const RESULT_NUMBER_KEYS = ['count', 'total', 'totalCount', 'resultCount'];

/** Some tools sum up their results as JSON; the first list in it counts, even when it is empty. */
export function resolveSummaryResultCount(summary: string): number | undefined {
  const text = summary.trim();
  // Plain text is turned away before parsing, as only an object or an array can hold a count.
  if (!/^[{[]/.test(text)) return undefined;
  const value = parseJson(text);
  // An empty list gives undefined instead of 0, so the caller falls back to the details label.
  if (Array.isArray(value)) return value.length || undefined;
  if (!isRecord(value)) return undefined;
  // The order of the keys decides, not the order in the JSON. With {"count": 5, "results": []} the
  // empty list is found first, so the answer is undefined and the count is not looked at.
  const list = RESULT_LIST_KEYS.map((key) => value[key]).find((candidate) => Array.isArray(candidate));
  if (list) return list.length || undefined;
  return RESULT_NUMBER_KEYS.map((key) => value[key]).find(
    (count): count is number => typeof count === 'number' && Number.isFinite(count) && count > 0,
  );
}

function metaLabelOf(row: ToolProcessViewItem, summary: string | undefined, locale: string): string | undefined {
  const resultCount = summary && resolveSummaryResultCount(summary);
  if (resultCount) {
    const isNews = row.toolName?.toLowerCase().includes('web_search');
    return isNews ? newsCountLabel(resultCount, locale) : resultCountLabel(resultCount, locale);
  }
  // A summary that yields no count still has something to open. The number of sources is used only
  // for a row without a summary.
  if (summary) return detailsLabel(locale);
  return row.sources?.length ? resultCountLabel(row.sources.length, locale) : undefined;
}

function stepView(row: ToolProcessViewItem, locale: string): ThinkingStepView {
  const { id, title, status, sources, carousel } = row;
  // A blank summary becomes undefined here, which lets the label fall through to the sources.
  const summary = row.summary?.trim() || undefined;
  const metaLabel = metaLabelOf(row, summary, locale);
  return {
    id,
    title,
    status,
    ...(sources?.length ? { sources } : undefined),
    ...(summary ? { summary } : undefined),
    ...(metaLabel ? { metaLabel } : undefined),
    ...(carousel?.length ? { carousel } : undefined),
  };
}

/** The last sentence of the notes, shortened to one line. */
function liveLineOf(thinking: string): string | undefined {
  // Each piece keeps its closing mark, and the last alternative catches a tail that is still being
  // written. A Latin full stop does not end a sentence, so "One. Two" stays in one piece.
  const sentences = thinking
    .replace(/[ \t]+\n/g, '\n')
    .trim()
    .match(/[^。！？!?\n]*[。！？!?\n]|[^。！？!?\n]+$/g);
  const line = sentences?.findLast((sentence) => !isBlank(sentence))?.trim();
  // The limit counts the text without the ellipsis: 41 characters become the first 40 and "…".
  return line && line.length > LIVE_LINE_LENGTH ? `${line.slice(0, LIVE_LINE_LENGTH)}…` : line;
}

const sum = (numbers: (number | undefined)[]) => numbers.reduce<number>((total, number) => total + (number ?? 0), 0);

export function resolveThinkingCard(round: MessageRound, running: boolean, locale: string): ThinkingCardModel {
  const nodes = round.items.flatMap((item): ThinkingCardNode[] => {
    if (item.kind === 'thinking') return isBlank(item.text) ? [] : [{ kind: 'note', id: item.id, text: item.text }];
    return item.items.map((row) => ({ kind: 'step', id: row.id, step: stepView(row, locale) }));
  });
  const rows = round.items.flatMap((item) => (item.kind === 'tools' ? item.items : []));
  // A row without a status counts as done, just as one with an error does.
  const doneStepCount = rows.filter(({ status }) => status !== 'running').length;
  // Progress starts at 0.1 and each finished step takes away 30% of what is left: 0.37 after one,
  // 0.559 after two. It becomes exactly 1 when the round stops running.
  return {
    nodes,
    stepCount: rows.length,
    doneStepCount,
    totalSourceCount: sum(rows.map(({ sources }) => sources?.length)),
    totalDataPoints: sum(rows.map(({ metrics }) => metrics?.dataPoints)),
    totalNews: sum(rows.map(({ metrics }) => metrics?.news)),
    progressTarget: running ? 1 - 0.9 * 0.7 ** doneStepCount : 1,
    ...(running
      ? { liveLine: liveLineOf(round.thinking), waitingLabel: defaultThinkingStreamLabel(locale) }
      : undefined),
  };
}
