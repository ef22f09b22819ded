import { fencedBlocks, inlineStart, type Range } from './blockStructure';
import { INCOMPLETE_LINK_PLACEHOLDER, sanitizeAroundProducts, sanitizeIncompleteMarkdown } from './completion';
import { markerRanges } from './markers';
import { type OpenMark, scanMarks } from './scanMarks';

/** Cuts before the last opener outside the `complete` markers, unless its closer follows. */
function cutOpenMarker(text: string, opener: string, closer: string, complete: Range[]): string {
  let at = text.lastIndexOf(opener);
  for (let index = complete.length - 1; index >= 0 && at >= 0; index -= 1) {
    const [start, end] = complete[index]!;
    if (start <= at && at < end) at = start > 0 ? text.lastIndexOf(opener, start - 1) : -1;
  }
  return at >= 0 && !text.includes(closer, at) ? text.slice(0, at) : text;
}

const HALF_OPENER = /\$(?:c|ca|car|card|card\$|d|d\$)?$/;
/** Nothing follows any more: the dollar of "5$" is a price. */
const LAST_HALF_OPENER = /\$(?:c|ca|car|card|card\$|d|d\$)$|(?<!\w)\$$/;
/** The bullet, number, heading or quote in which the marker would have stood alone. */
const EMPTY_LINE = /(?<![^\n])[ \t]*(?:(?:[-+*]|\d{1,9}[.)]|#{1,6}|>)[ \t]+)+\**$/;

/** A card or deep-link marker that has only half arrived must not show, also when the answer was stopped there. */
export function stripIncompleteStreamingMarkers(text: string, { isStopped = false } = {}): string {
  if (!text || !text.includes('$')) return text;
  const complete = markerRanges(text);
  const result = cutOpenMarker(cutOpenMarker(text, '$card$', '$/card$', complete), '$d$', '$/d$', complete);
  const opener = (isStopped ? LAST_HALF_OPENER : HALF_OPENER).exec(result);
  const isHalfOpener = opener && !complete.some(([start, end]) => start <= opener.index && opener.index < end);
  const whole = isHalfOpener ? result.slice(0, opener.index) : result;
  return isStopped && whole !== text ? whole.replace(EMPTY_LINE, '') : whole;
}

// Lines that may still become something else, and would jump.
/** A part of a fence. */
const UNDECIDED_FENCE = /^[ \t>]*(?:`{1,2}|~{1,2})$/;
/** A bullet, number, heading or quote without text; a rule, which may yet underline the text above it. */
const UNDECIDED_BLOCK =
  /^[ \t>]*(?:(?:[-+*]|\d{1,9}[.)])[ \t]+)*(?:-+|=+|[+*]|\d{1,9}[.)]?|#{1,6}|>[-−+~≈$¥￥€£A-Z]{0,4})?(?:[ \t]+\[(?:[ xX]\]?)?)?[ \t]*$/;

/** A source by its number, or the definition of one, of which nothing will show. */
const UNDECIDED_SOURCE = /^ {0,3}\[\^?\d*(?:\](?::[ \t]*(?:<|[a-z]+(?::\/?)?)?)?)?$/i;
/** The title behind its address. */
const OPEN_SOURCE_TITLE = /^ {0,3}\[[^\]]+\]:[ \t]*<?[a-z]+:\/\/\S+[ \t]+(?:"[^"]*|'[^']*|\([^)]*)$/i;
/** "> [!WARN" names the kind of a quote, whose words follow in the next line. */
const OPEN_ALERT = /^[ \t]*>[ \t]*\[![A-Z]{0,7}\]?$/i;

/** With single blanks the pattern has only one way to read a line. */
const isUndecidedBlock = (line: string) =>
  UNDECIDED_BLOCK.test(line.replace(/[ \t]+/g, ' ')) || UNDECIDED_SOURCE.test(line) || OPEN_SOURCE_TITLE.test(line);

/** Without the runs of marks that stand alone at its end. */
function withoutLooseMarks(text: string): string {
  let start = text.length;
  while (start > 0 && /[\s*_~]/.test(text[start - 1]!)) start -= 1;
  const first = text.slice(start).search(start === 0 ? /[*_~]/ : /(?<=\s)[*_~]/);
  return first < 0 ? text : text.slice(0, start + first);
}

/** Without the open marks that nothing follows yet. */
function withoutEmptyMarks(text: string, open: OpenMark[]): string {
  return open.reduceRight(
    (rest, { mark, at }) => (rest.slice(at + mark.length).trim() ? rest : rest.slice(0, at)),
    text,
  );
}

/** Closes the marks that lie within the text; the blanks at its end stay behind them. */
function withMarksClosed(text: string, open: OpenMark[]): string {
  let result = text;
  const shown = open.filter(({ at }) => at < text.length);
  const link = shown.findLast(({ mark }) => mark === '[');
  for (const { mark, at } of shown.reverse()) {
    if (mark === '![') result = result.slice(0, at) + result.slice(at + mark.length);
    else if (mark !== '[') result = result.trimEnd() + mark;
    else if (link?.at === at) result = `${result.trimEnd()}](${INCOMPLETE_LINK_PLACEHOLDER})`;
  }
  return result.trimEnd() + text.slice(text.trimEnd().length);
}

const isRow = (line: string) => /^[ \t]*\|/.test(line);

/** Where the head of a table begins whose second line is not complete: until then it is text with bars in it. */
function undecidedTableStart(text: string, lineStart: number): number | undefined {
  const lastLine = text.slice(lineStart);
  if (lineStart === 0) return isRow(lastLine) ? 0 : undefined;
  const headStart = lineStart > 1 ? text.lastIndexOf('\n', lineStart - 2) + 1 : 0;
  const head = text.slice(headStart, lineStart).trimEnd();
  if (!isRow(head)) return isRow(lastLine) ? lineStart : undefined;
  const beforeStart = headStart > 1 ? text.lastIndexOf('\n', headStart - 2) + 1 : 0;
  const isHead = headStart === 0 || !isRow(text.slice(beforeStart, headStart));
  const isComplete = lastLine.split('|').length >= head.split('|').length;
  return isHead && /^[\s|:-]*$/.test(lastLine) && !isComplete ? headStart : undefined;
}

/**
 * A growing answer as it can be shown: without what is still undecided, and with everything closed
 * that its end leaves open. A link whose address is still arriving cannot be pressed.
 */
export function completeStreamingText(text: string): string {
  const lineStart = text.lastIndexOf('\n') + 1;
  if (UNDECIDED_FENCE.test(text.slice(lineStart))) return text.slice(0, lineStart);
  if (endsInFencedCode(text)) return text;
  const tableStart = undecidedTableStart(text, lineStart);
  if (tableStart !== undefined) return text.slice(0, tableStart);

  const body = text.trimEnd();
  if (endsParagraph(text.slice(body.length))) return text;
  const { open, end } = scanMarks(body, inlineStart(body));
  let result = withoutLooseMarks(withoutEmptyMarks(body.slice(0, end), open));
  const lastLineStart = result.lastIndexOf('\n') + 1;
  if (OPEN_ALERT.test(result.slice(lastLineStart))) result = result.slice(0, lastLineStart);
  if (lineStart < body.length && isUndecidedBlock(result.slice(lineStart))) result = result.slice(0, lineStart);
  return withMarksClosed(result, open) + text.slice(body.length);
}

/** An answer that was stopped: its open marks are closed, and all its words show. */
export function completeStoppedText(text: string): string {
  const body = text.trimEnd();
  if (endsInFencedCode(text) || endsParagraph(text.slice(body.length))) return text;
  const { open, end } = scanMarks(body, inlineStart(body));
  const undecided = body.slice(end);
  const isHalfAddress = /^\]\(\S*$/.test(undecided);
  const isHalfMark =
    /^[*_~`\\]+$/.test(undecided) && !/^\s*(?:\*{3,}|_{3,})$/.test(body.slice(body.lastIndexOf('\n') + 1));
  // No address will follow a bracket any more: it is text.
  const marks = isHalfAddress ? open : open.filter(({ mark }) => !mark.endsWith('['));
  const shown = isHalfAddress || isHalfMark ? body.slice(0, end) : body;
  return withMarksClosed(withoutEmptyMarks(shown, marks), marks) + text.slice(body.length);
}

/** Behind a blank line no mark can be closed any more. */
const endsParagraph = (blanks: string) => /\n\s*\n/.test(blanks);

function endsInFencedCode(text: string): boolean {
  if (!text.includes('```') && !text.includes('~~~')) return false;
  const { blocks, open } = fencedBlocks(text);
  return open || (blocks.at(-1)?.[1] ?? -1) >= text.trimEnd().length;
}

/** Completes the paragraph, list item or table row that a text ends in; those before it are as they will stay. */
export function completeLastBlock(text: string): string {
  if (endsInFencedCode(text)) return sanitizeIncompleteMarkdown(text);
  const end = text.trimEnd().length;
  if (endsParagraph(text.slice(end))) return text;
  const start = inlineStart(text.slice(0, end));
  const last = `${text.slice(0, end)} `;
  const marks = scanMarks(last, start);
  if (marks.open.length === 0 && marks.end === last.length) return text;
  return text.slice(0, start) + sanitizeAroundProducts(text.slice(start, end)) + text.slice(end);
}
