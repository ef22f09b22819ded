import { trimmedText } from '@/service/utils/unknownValues';

import {
  type BotMessageBlock,
  type BotMessagePart,
  isBlank,
  normalizeToolContentDetail,
  resolveAssistantMessageText,
  type ToolContentDetail,
  type ToolStatus,
  type WebSearchSource,
} from '../blocks';
import { mergeSpans, resolveThinkingStartTime, type TimeSpan } from './spans';
import { resolveToolEntry, type ToolPresentationEntry } from './toolPresentationState';
import {
  ensureMarkdownHardLineBreaks,
  resolveReasoningMarkdown,
  resolveToolProcessViewItems,
  toolCarousel,
  type ToolProcessViewItem,
  toolTitle,
  viewSource,
} from './toolProcess';

export type MessageRoundItem =
  { kind: 'thinking'; id: string; text: string } | { kind: 'tools'; id: string; items: ToolProcessViewItem[] };

/** A stretch of an answer: reasoning notes and tool steps, then the text that was written after them. */
export interface MessageRound {
  id: string;
  index: number;
  items: MessageRoundItem[];
  thinking: string;
  tools: ToolProcessViewItem[];
  text: string;
  isRunning: boolean;
  span?: TimeSpan;
  /** Only on the single round of an answer without parts. */
  thinkMs?: number;
}

interface ToolCall {
  status?: ToolStatus;
  span: TimeSpan;
  detail: ToolContentDetail | null;
}

/** Calls that are shown as one step. */
interface ToolCatalogGroup {
  firstToolName: string;
  entry?: ToolPresentationEntry;
  calls: Map<string, ToolCall>;
}

type DraftItem =
  { kind: 'thinking'; text: string } | { kind: 'tools'; /** By grouping name. */ rows: Map<string, ToolCatalogGroup> };

interface RoundDraft {
  items: DraftItem[];
  texts: string[];
  spans: TimeSpan[];
  answerStartTime?: number;
}

const emptyDraft = (): RoundDraft => ({ items: [], texts: [], spans: [] });

function addThinking(draft: RoundDraft, text: string) {
  const last = draft.items.at(-1);
  if (last?.kind === 'thinking') last.text += `\n${text}`;
  else draft.items.push({ kind: 'thinking', text });
}

function addToolCall(draft: RoundDraft, part: BotMessagePart, toolName: string, entry?: ToolPresentationEntry) {
  let group = draft.items.at(-1);
  if (group?.kind !== 'tools') {
    group = { kind: 'tools', rows: new Map() };
    draft.items.push(group);
  }
  const groupingName = (entry?.catalog && trimmedText(entry.catalogKey)) || toolName;
  const row = group.rows.get(groupingName) ?? { firstToolName: toolName, entry, calls: new Map<string, ToolCall>() };
  group.rows.set(groupingName, row);

  const span = { startTime: part.startTime, endTime: part.endTime };
  const callKey = trimmedText(part.toolCallId) || `${toolName}-${row.calls.size}`;
  const detail = normalizeToolContentDetail(part.detail) ?? row.calls.get(callKey)?.detail ?? null;
  row.calls.set(callKey, { status: part.status, span, detail });
  draft.spans.push(span);
}

/** Answer text closes a round; the next note or visible step opens another. */
function splitParts(parts: readonly BotMessagePart[]): RoundDraft[] {
  const finished: RoundDraft[] = [];
  let draft = emptyDraft();
  const openRound = () => {
    if (draft.texts.length === 0) return;
    finished.push(draft);
    draft = emptyDraft();
  };

  for (const part of parts) {
    if (part.type === 'text') {
      if (isBlank(part.text)) continue;
      draft.texts.push(part.text!);
      if (typeof part.startTime === 'number') draft.answerStartTime ??= part.startTime;
    } else if (part.type === 'thinking') {
      if (isBlank(part.text)) continue;
      openRound();
      addThinking(draft, part.text!.trimEnd());
    } else {
      const toolName = trimmedText(part.toolName);
      const entry = resolveToolEntry(toolName);
      if (!toolName || entry?.visible === false) continue;
      openRound();
      addToolCall(draft, part, toolName, entry);
    }
  }
  if (draft.items.length > 0 || draft.texts.length > 0) finished.push(draft);
  return finished;
}

/** Reasoning that goes beyond the notes among the parts belongs to the round under way. */
function addLeftoverReasoning(drafts: RoundDraft[], reasoningContent?: string) {
  const reasoning = reasoningContent?.trimEnd();
  if (!reasoning) return;
  const notes = drafts
    .flatMap(({ items }) => items)
    .flatMap((item) => (item.kind === 'thinking' ? item.text : []))
    .join('\n');
  if (notes && !(reasoning.length > notes.length && reasoning.startsWith(notes))) return;
  const extra = notes ? reasoning.slice(notes.length).replace(/^\n+/, '') : reasoning;
  if (!extra) return;
  if (drafts.at(-1)!.texts.length > 0) drafts.push(emptyDraft());
  addThinking(drafts.at(-1)!, extra);
}

/** Length of the common beginning of a text and of the answer from a position on. */
function commonLength(text: string, answer: string, from: number): number {
  if (answer.startsWith(text, from)) return text.length;
  const rest = answer.slice(from, from + text.length);
  if (text.startsWith(rest)) return rest.length;
  let length = 0;
  while (text.charCodeAt(length) === rest.charCodeAt(length)) length += 1;
  return length;
}

/** Finds the rounds' texts in the answer, of which only the beginning may be revealed. */
function alignTexts(texts: readonly string[], answer: string): string[] {
  const aligned = texts.map(() => '');
  let cursor = 0;
  let position = 0;

  for (const [round, text] of texts.entries()) {
    const wanted = text.trimEnd();
    position = cursor;
    if (!wanted) continue;

    // Only white space may lie between two rounds.
    let length = commonLength(wanted, answer, cursor);
    let bestLength = length;
    while (length < wanted.length && /\s/.test(answer.charAt(cursor))) {
      cursor += 1;
      length = commonLength(wanted, answer, cursor);
      if (length > bestLength) {
        bestLength = length;
        position = cursor;
      }
    }
    if (position >= answer.length) break;
    if (bestLength < wanted.length) {
      aligned[round] = answer.slice(position, position + bestLength);
      position += bestLength;
      break;
    }

    const end = position + wanted.length;
    const whiteSpace = text.slice(wanted.length);
    cursor = answer.startsWith(whiteSpace, end) ? end + whiteSpace.length : end;
    aligned[round] = answer.slice(position, cursor);
    position = cursor;
  }

  aligned[aligned.length - 1] += answer.slice(position);
  return aligned;
}

function distributeAnswer(drafts: readonly RoundDraft[], answer: string): string[] {
  const texts = drafts.map((draft) => draft.texts.join('\n'));
  if (!texts.some(Boolean)) return texts.map((_, round) => (round === texts.length - 1 ? answer : ''));
  return texts.join('\n') === answer ? texts : alignTexts(texts, answer);
}

function aggregateStatus(calls: readonly ToolCall[]): ToolStatus {
  const has = (wanted: ToolStatus) => calls.some(({ status }) => status === wanted);
  return has('running') ? 'running' : has('done') ? 'done' : 'error';
}

/** The same source or summary shows once, however many calls have found it. */
function mergeDetails(calls: readonly ToolCall[]): Pick<ToolProcessViewItem, 'sources' | 'summary'> {
  const sources = new Map<string, WebSearchSource>();
  const summaries = new Set<string>();
  for (const { detail } of calls) {
    if (detail && 'sources' in detail) {
      for (const source of detail.sources.map(viewSource)) {
        const key = source && (source.url || source.title);
        if (key && !sources.has(key)) sources.set(key, source);
      }
    } else if (detail?.summary.trim()) {
      summaries.add(detail.summary.trim());
    }
  }
  return {
    ...(sources.size > 0 ? { sources: [...sources.values()] } : undefined),
    ...(summaries.size > 0 ? { summary: [...summaries].join('\n\n') } : undefined),
  };
}

function toolRow(id: string, { firstToolName, entry, calls }: ToolCatalogGroup): ToolProcessViewItem {
  const all = [...calls.values()];
  const status = aggregateStatus(all);
  const span = mergeSpans(all.map((call) => call.span));
  return {
    id,
    toolName: firstToolName,
    status,
    title: toolTitle(entry, status) || firstToolName,
    ...toolCarousel(entry),
    ...(typeof span?.startTime === 'number' ? { startTime: span.startTime } : undefined),
    ...(span?.endTime != null ? { endTime: span.endTime } : undefined),
    ...mergeDetails(all),
  };
}

function roundItem(item: DraftItem, position: number, round: number): MessageRoundItem {
  if (item.kind === 'thinking') {
    return { kind: 'thinking', id: `t${position}`, text: ensureMarkdownHardLineBreaks(item.text) };
  }
  const rows = [...item.rows].map(([name, row]) => toolRow(`r${round}:${position}:${name}`, row));
  return { kind: 'tools', id: `g${position}`, items: rows };
}

function roundSpan({ spans, answerStartTime }: RoundDraft, thinkingStart?: number): TimeSpan | undefined {
  const tools = mergeSpans(spans);
  const starts = [thinkingStart, tools?.startTime].filter((time) => typeof time === 'number');
  if (starts.length === 0) return undefined;
  return { startTime: Math.min(...starts), endTime: answerStartTime ?? tools?.endTime ?? null };
}

function buildRound(draft: RoundDraft, index: number, text: string, thinkingStart?: number): MessageRound {
  const items = draft.items.map((item, position) => roundItem(item, position, index));
  const tools = items.flatMap((item) => (item.kind === 'tools' ? item.items : []));
  return {
    id: `r${index}`,
    index,
    items,
    thinking: items.flatMap((item) => (item.kind === 'thinking' ? item.text : [])).join('\n'),
    tools,
    text,
    isRunning: tools.some(({ status }) => status === 'running'),
    span: roundSpan(draft, thinkingStart),
  };
}

/** Older answers have no parts: one round shows whatever they carry. */
function legacyRounds(block: BotMessageBlock, streaming: boolean): MessageRound[] {
  const tools = resolveToolProcessViewItems(block);
  const thinking = tools.length > 0 ? '' : resolveReasoningMarkdown(block);
  const text = resolveAssistantMessageText(block);
  if (tools.length === 0 && !thinking && !text) return [];
  const startTime = resolveThinkingStartTime(block);
  const items: MessageRoundItem[] = [];
  if (thinking) items.push({ kind: 'thinking', id: 't0', text: thinking });
  if (tools.length > 0) items.push({ kind: 'tools', id: 'g0', items: tools });
  return [
    {
      id: 'r0',
      index: 0,
      items,
      thinking,
      tools,
      text,
      isRunning: streaming || tools.some(({ status }) => status === 'running'),
      span: startTime === undefined ? undefined : { startTime, endTime: block.processEndTime },
      thinkMs: block.thinkMs,
    },
  ];
}

/**
 * The rounds of an answer. They also depend on the loaded tool presentation: whoever keeps them
 * must work them out again when its revision changes.
 */
export function resolveMessageRounds(block: BotMessageBlock, streaming = false): MessageRound[] {
  const drafts = splitParts(block.parts ?? []);
  if (drafts.length === 0) return legacyRounds(block, streaming);
  addLeftoverReasoning(drafts, block.reasoningContent);

  const texts = distributeAnswer(drafts, resolveAssistantMessageText(block));
  const rounds = drafts.map((draft, index) =>
    buildRound(draft, index, texts[index]!, index === 0 ? resolveThinkingStartTime(block) : undefined),
  );
  if (streaming) rounds.at(-1)!.isRunning = true;
  return rounds.filter(({ items, text }) => items.length > 0 || text);
}
