import { beginsWith, fencedBlocks } from './blockStructure';
import { CODE_OR_MARKER, escapeSingleDollars, normalizeLatexMath } from './latex';
import {
  type ContentSegment,
  expandDeeplinkMarkers,
  mergeAdjacentChartCards,
  splitContentByCards,
  textFromDeeplinkMarkers,
} from './markers';
import { completeStreamingText, stripIncompleteStreamingMarkers } from './streamingText';

export interface MessageTextOptions {
  isUser?: boolean;
  isStreaming?: boolean;
  /** Whether a reference into the trading app appears as a link or as its label. */
  deeplinkMode?: 'link' | 'text';
}

/** The markdown and the cards of a stored message, in the order in which they are shown. */
function messageSegments(
  content: string,
  { isUser = false, isStreaming = false, deeplinkMode = 'link' }: MessageTextOptions = {},
): ContentSegment[] {
  let text = isUser ? content : normalizeLatexMath(content);
  if (isStreaming) text = stripIncompleteStreamingMarkers(text);
  text = deeplinkMode === 'text' ? textFromDeeplinkMarkers(text) : expandDeeplinkMarkers(text, { scheme: 'quintara' });
  if (!isUser) text = mergeAdjacentChartCards(text);
  if (isStreaming) text = completeStreamingText(text);
  return splitContentByCards(text).map((segment) =>
    segment.kind === 'text' ? { kind: 'text', value: escapeSingleDollars(segment.value) } : segment,
  );
}

/** The beginning of a growing message that no later piece can change. */
interface SettledText {
  text: string;
  segments: ContentSegment[];
  /** The last paragraph start at which something was still open. */
  refusedAt: number;
}

const NOTHING_SETTLED: SettledText = { text: '', segments: [], refusedAt: 0 };

/** A message as it was last read. */
export interface MessageText {
  segments: ContentSegment[];
  options: MessageTextOptions;
  settled: SettledText;
}

const COMPLETE_FORMULAS = /\\\[[\s\S]*?\\\]|\\\([\s\S]*?\\\)|\$\$[\s\S]*?\$\$/g;

/** Whether what follows a piece of text is read the same without it. */
function isSelfContained(text: string): boolean {
  if (fencedBlocks(text).open) return false;
  // Charts that follow each other become one card.
  if (text.trimEnd().endsWith('$/card$')) return false;
  const rest = text.replace(CODE_OR_MARKER, (piece) => (/^```/.test(piece) && !/```$/.test(piece) ? piece : ' '));
  return !/```|\\[[(]|\$\$|\$card\$|\$d\$/.test(rest.replace(COMPLETE_FORMULAS, ''));
}

function joinSegments(before: ContentSegment[], after: ContentSegment[]): ContentSegment[] {
  const last = before.at(-1);
  const [first, ...rest] = after;
  if (last?.kind !== 'text' || first?.kind !== 'text') return [...before, ...after];
  // `join` copies the text at once. With `+` the parser's comparisons would walk through all of its pieces.
  return [...before.slice(0, -1), { kind: 'text', value: [last.value, first.value].join('') }, ...rest];
}

/** While a message grows, only what stands behind its settled part is worked through again. */
export function readMessage(content: string, options: MessageTextOptions, previous?: MessageText): MessageText {
  if (!options.isStreaming) {
    return { segments: messageSegments(content, options), options, settled: NOTHING_SETTLED };
  }
  const { isUser, deeplinkMode } = previous?.options ?? {};
  const isSameText =
    previous &&
    isUser === options.isUser &&
    deeplinkMode === options.deeplinkMode &&
    beginsWith(content, previous.settled.text);
  const settled = settle(content, options, isSameText ? previous.settled : NOTHING_SETTLED);
  const tail = messageSegments(content.slice(settled.text.length), options);
  return { segments: joinSegments(settled.segments, tail), options, settled };
}

/** Moves the settled part on to the last paragraph, unless something is open there. */
function settle(content: string, options: MessageTextOptions, settled: SettledText): SettledText {
  const blankLine = content.lastIndexOf('\n\n', content.length - 3);
  const end = blankLine + 2;
  if (blankLine < 0 || content[end] === '\n' || end <= settled.text.length || end === settled.refusedAt) return settled;
  const added = content.slice(settled.text.length, end);
  if (!isSelfContained(added)) return { ...settled, refusedAt: end };
  const segments = joinSegments(settled.segments, messageSegments(added, { ...options, isStreaming: false }));
  return { text: content.slice(0, end), segments, refusedAt: 0 };
}
