/*
 * Turns a bot message, in whichever form it carries its process, into plain view data: tool steps,
 * reasoning text, what is visible, and storage keys. Steps are taken from the parts, else from the
 * tool content, else from the lines of the legacy reasoning. For parts, titles, visibility and
 * rotating texts depend on the presentation configuration in the shared store. The same message
 * can therefore give other steps after a load, and whoever caches them has to take the revision of
 * the store into account.
 */
import { trimmedText } from '@/service/utils/unknownValues';

import {
  type BotMessageBlock,
  type BotMessagePart,
  coerceThinkMs,
  isBlank,
  normalizeToolContent,
  resolveAssistantMessageText,
  type ToolContentItem,
  type ToolMetrics,
  type ToolStatus,
  type WebSearchSource,
} from '../blocks';
import { hasProcessStarted } from './spans';
import { resolveToolEntry, type ToolPresentationEntry } from './toolPresentationState';

/** One tool step as it is shown. */
export interface ToolProcessViewItem {
  /**
   * Unique within one list, because steps with the same id are merged.
   */
  id: string;
  title: string;
  status?: ToolStatus;
  toolName?: string;
  sources?: WebSearchSource[];
  summary?: string;
  /** Texts that rotate while the step runs. */
  carousel?: string[];
  startTime?: number;
  endTime?: number;
  /**
   * Activity, category and metrics are filled from tool content, whereas steps made from parts
   * carry times.
   */
  activity?: string;
  category?: string;
  metrics?: ToolMetrics;
}

export interface ThinkingVisibility {
  markdownContent: string;
  showMarkdown: boolean;
  /** The live indicator is to be shown. */
  showThinkingUi: boolean;
  /**
   * Whole seconds; undefined while the live indicator shows or when no thinking time is known.
   */
  thinkingFrozenSec?: number;
}

/**
 * A missing status reads the text for "done", like any status other than running and error.
 */
export const toolTitle = (entry: ToolPresentationEntry | undefined, status?: ToolStatus) =>
  entry?.catalog && trimmedText(entry.catalog[status === 'running' || status === 'error' ? status : 'done']);

/** The rotating texts of a tool, where it has usable ones. The configuration comes as the service wrote it. */
export function toolCarousel(entry: ToolPresentationEntry | undefined): { carousel?: string[] } {
  const { type, items } = entry?.carousel ?? {};
  // The array check matters because the configuration was accepted without looking into its
  // entries. Other types than "static" give no texts.
  const texts = type === 'static' && Array.isArray(items) ? items.filter((item) => trimmedText(item)) : [];
  return texts.length > 0 ? { carousel: texts } : {};
}

/** A source as it is shown; none without a title and an address. */
export function viewSource(source: Partial<WebSearchSource>): WebSearchSource | undefined {
  const url = trimmedText(source.url);
  // The address stands in for a missing title. A title alone is enough too, and the address is
  // then empty.
  const title = trimmedText(source.title) || url;
  const summary = trimmedText(source.summary);
  return title ? { title, url, ...(summary ? { summary } : undefined) } : undefined;
}

/** What a step shows when it is opened. A running one has nothing yet. */
export function itemHasExpandableDetail({
  status,
  detail,
}: Pick<ToolContentItem, 'status' | 'detail'>): Pick<ToolProcessViewItem, 'sources' | 'summary'> | undefined {
  if (!detail || status === 'running') return undefined;
  // A list with sources settles the matter: the summary is not looked at, even when none of the
  // sources can be shown.
  if ('sources' in detail && Array.isArray(detail.sources) && detail.sources.length > 0) {
    const sources = detail.sources.map(viewSource).filter((source) => source !== undefined);
    return sources.length > 0 ? { sources } : undefined;
  }
  const summary = 'summary' in detail ? trimmedText(detail.summary) : '';
  return summary ? { summary } : undefined;
}

/** A step that reports again keeps its place. */
const byId = (items: ToolProcessViewItem[]) => [...new Map(items.map((item) => [item.id, item])).values()];

function itemsOfParts(parts: readonly BotMessagePart[]): ToolProcessViewItem[] {
  const items: ToolProcessViewItem[] = [];
  for (const part of parts) {
    if (part.type !== 'tool') continue;
    const toolName = trimmedText(part.toolName);
    const entry = resolveToolEntry(toolName);
    // A catalog takes over the title completely. Without one, the title of the part comes first
    // and the tool name second.
    const title = entry?.catalog ? toolTitle(entry, part.status) : trimmedText(part.title) || toolName;
    // An empty title drops the step as well, which includes a catalog whose text for this status
    // is blank.
    if (entry?.visible === false || !title) continue;
    items.push({
      id: trimmedText(part.toolCallId) || `tool-${items.length}`,
      title,
      status: part.status,
      ...itemHasExpandableDetail(part),
      ...toolCarousel(entry),
      ...(typeof part.startTime === 'number' ? { startTime: part.startTime } : undefined),
      ...(part.endTime != null ? { endTime: part.endTime } : undefined),
    });
  }
  // A Map keeps the place of the first entry and the value of the last: a, b and a newer a give
  // the newer a, then b.
  return byId(items);
}

function itemsOfToolContent(contentItems: readonly ToolContentItem[]): ToolProcessViewItem[] {
  // The position counts untitled items too. If the first item is dropped, a second one without a
  // call id is still "tool-1", whereas steps from parts are numbered by the steps gathered so far.
  const items = contentItems.flatMap((item, position): ToolProcessViewItem[] => {
    const title = trimmedText(item.title);
    if (!title) return [];
    const { status, activity, category, metrics } = item;
    return [
      {
        id: trimmedText(item.toolCallId) || `tool-${position}`,
        title,
        status,
        ...itemHasExpandableDetail(item),
        ...(activity ? { activity } : undefined),
        ...(category ? { category } : undefined),
        ...(metrics ? { metrics } : undefined),
      },
    ];
  });
  return byId(items);
}

/** The reasoning of an answer in the oldest form that it has. */
export function resolveLegacyReasoningRawText({
  parts,
  reasoningContent,
  thinkingTrail,
  thinkingPhase,
}: BotMessageBlock): string {
  // Parts decide alone: without any thinking text in them the result is empty, and the older
  // fields are not consulted.
  if (parts?.length) {
    return parts
      .filter(({ type, text }) => type === 'thinking' && !isBlank(text))
      .map(({ text }) => text!.trimEnd())
      .join('\n');
  }
  if (!isBlank(reasoningContent)) return reasoningContent!.trimEnd();
  if (thinkingTrail?.length) {
    return thinkingTrail
      .map(({ detail, step }) => trimmedText(detail) || step)
      .filter(Boolean)
      .join('\n');
  }
  return trimmedText(thinkingPhase?.detail) || trimmedText(thinkingPhase?.step);
}

export function resolveToolProcessViewItems(block: BotMessageBlock): ToolProcessViewItem[] {
  // Parts that hold no visible tool give an empty list instead of falling back to the older forms.
  if (block.parts?.length) return itemsOfParts(block.parts);
  const contentItems = normalizeToolContent(block.toolContent)?.items;
  if (Array.isArray(contentItems) && contentItems.length > 0) return itemsOfToolContent(contentItems);
  // Each line with text becomes a step of its own, without a status. The index in the id counts
  // after blank lines are removed.
  return resolveLegacyReasoningRawText(block)
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean)
    .map((title, index) => ({ id: `legacy-${index}`, title }));
}

/** Markdown joins lines that a single line feed parts; two blanks before it keep them apart. */
export const ensureMarkdownHardLineBreaks = (text: string): string =>
  text.replace(/\r\n/g, '\n').replace(/([^\n])\n(?!\n)/g, '$1  \n');

export function resolveReasoningMarkdown(block: BotMessageBlock): string {
  const titles = resolveToolProcessViewItems(block).map(({ title }) => title);
  // The raw reasoning is used when there are no steps, for example when the parts hold nothing but
  // thinking. Titles "a" and "b" become "a", two blanks, a line feed and "b".
  return ensureMarkdownHardLineBreaks(titles.length > 0 ? titles.join('\n') : resolveLegacyReasoningRawText(block));
}

export function resolveThinkingVisibility({
  message,
  isLastBlock,
  isBusy,
}: {
  message: BotMessageBlock;
  isLastBlock: boolean;
  isBusy: boolean;
}): ThinkingVisibility {
  const markdownContent = resolveAssistantMessageText(message);
  const showMarkdown = !isBlank(markdownContent);
  // Needs a valid start time; an end time of 0 counts as still open, just as a missing one does.
  const isProcessOpen = hasProcessStarted(message) && !message.processEndTime;
  // The first answer text hides the indicator, even while the message is still busy.
  const showThinkingUi = isLastBlock && (isBusy || isProcessOpen) && !showMarkdown;
  const thinkMs = coerceThinkMs(message.thinkMs);
  return {
    markdownContent,
    showMarkdown,
    showThinkingUi,
    thinkingFrozenSec: showThinkingUi || thinkMs === undefined ? undefined : Math.floor(thinkMs / 1000),
  };
}

/** An answer changes its id when the service names it, but never its creation time. */
const blockStorageKey = (blockId?: string, createTime?: number) =>
  typeof createTime === 'number' && createTime > 0 ? `t${createTime}` : (blockId ?? '');

/**
 * With a creation time of 1700 and the item "a" the key is "t1700:a". It stays the same when the
 * id of the block changes; without a creation time the id is used.
 */
export const toolProcessItemStorageKey = (blockId: string | undefined, itemId: string, createTime?: number) =>
  `${blockStorageKey(blockId, createTime)}:${itemId}`;

/**
 * The round id keeps the panels of several rounds in one message apart.
 */
export const reasoningPanelStorageKey = (blockId: string | undefined, createTime?: number, roundId?: string) =>
  `reasoning-panel:${blockStorageKey(blockId, createTime)}${roundId ? `:${roundId}` : ''}`;
