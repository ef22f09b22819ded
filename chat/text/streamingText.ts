import { fencedBlocks, inlineStart } from './blockStructure';
import { INCOMPLETE_LINK_PLACEHOLDER, sanitizeIncompleteMarkdown } from './completion';
import { CARD_MARKER_REGEX, markerRanges } from './markers';

/** A card or deep-link marker that has only half arrived must not show. */
export function stripIncompleteStreamingMarkers(text: string): string {
  if (!text || !text.includes('$')) return text;
  const complete = markerRanges(text);
  const isInside = (at: number) => complete.some(([start, end]) => start <= at && at < end);
  const cutOpen = (value: string, opener: string, closer: string) => {
    let at = value.lastIndexOf(opener);
    while (at >= 0 && isInside(at)) at = at > 0 ? value.lastIndexOf(opener, at - 1) : -1;
    return at >= 0 && !value.includes(closer, at) ? value.slice(0, at) : value;
  };
  const result = cutOpen(cutOpen(text, '$card$', '$/card$'), '$d$', '$/d$');
  const opener = /\$(?:c|ca|car|card|card\$|d|d\$)?$/.exec(result);
  return opener && !isInside(opener.index) ? result.slice(0, opener.index) : result;
}

const SPECIAL = /[\\`*_~[\]]|\$card\$|https?:\/\/|www\./gi;
const CODE_SPAN = /(`+)(?!`)[\s\S]*?[^`]\1(?!`)/y;
const BARE_ADDRESS = /[^\s<>)\]*]+/y;
const LINK_ADDRESS =
  /\]\(\s*(?:<[^<>\n]*>|[^()\s]*(?:\([^()\s]*\)[^()\s]*)*)(?:\s+(?:"[^"]*"|'[^']*'|\([^()]*\)))?\s*\)/y;

const isBlank = (char: string | undefined) => char === undefined || /\s/.test(char);
const isPunctuation = (char: string | undefined) => char !== undefined && /[\p{P}\p{S}]/u.test(char);

function endOfMatch(pattern: RegExp, text: string, at: number): number | undefined {
  pattern.lastIndex = at;
  return pattern.test(text) ? pattern.lastIndex : undefined;
}

/** `mark` is a run of equal characters, "[" or "![". */
interface OpenMark {
  mark: string;
  at: number;
}

/**
 * The marks that are still open at the end of a text whose last paragraph begins at `from`, outermost
 * first. `end` is where something begins that is not decided yet: half a mark, or the address of a link.
 */
function scanMarks(text: string, from: number): { open: OpenMark[]; end: number } {
  let open: OpenMark[] = [];
  let at = from;
  for (;;) {
    SPECIAL.lastIndex = at;
    const special = SPECIAL.exec(text);
    if (!special) return { open, end: text.length };
    at = special.index;
    const char = special[0];
    if (char === '\\') {
      if (at === text.length - 1) return { open, end: at };
      at += 2;
    } else if (char === '$card$') {
      CARD_MARKER_REGEX.lastIndex = at;
      const card = CARD_MARKER_REGEX.exec(text);
      CARD_MARKER_REGEX.lastIndex = 0;
      at += card?.index === at ? card[0].length : char.length;
    } else if (char === '`') {
      const codeEnd = endOfMatch(CODE_SPAN, text, at);
      if (codeEnd === undefined) {
        const [run] = /^`+/.exec(text.slice(at))!;
        if (!text.slice(at + run.length).trim()) return { open, end: at };
        // The rest is code.
        return { open: [...open, { mark: run, at }], end: text.length };
      }
      at = codeEnd;
    } else if (char === '[') {
      const isImage = at > from && text[at - 1] === '!';
      open.push(isImage ? { mark: '![', at: at - 1 } : { mark: '[', at });
      at += 1;
    } else if (char === ']') {
      const label = open.findLastIndex(({ mark }) => mark === '[' || mark === '![');
      const addressEnd = label < 0 ? undefined : endOfMatch(LINK_ADDRESS, text, at);
      const rest = text.slice(at);
      const isUnfinished = rest === ']' || (rest[1] === '(' && rest.split('(').length > rest.split(')').length);
      if (addressEnd !== undefined) {
        const isLink = open[label]!.mark === '[';
        // No link may hold another: brackets around it are text.
        open = open.slice(0, label).filter(({ mark }) => !isLink || mark !== '[');
      } else if (label >= 0) {
        if (isUnfinished) return { open, end: at };
        open.splice(label, 1);
      }
      at = addressEnd ?? at + 1;
    } else if (char.length > 1) {
      at = endOfMatch(BARE_ADDRESS, text, at) ?? at + char.length;
    } else {
      const start = at;
      while (text[at] === char) at += 1;
      const { canOpen, canClose, isInWord } = sidesOf(char, start > from ? text[start - 1] : undefined, text[at]);
      const isAtEnd = at === text.length;
      const left = canClose ? closeMarks(open, char, at - start, isAtEnd) : at - start;
      if (left === 0) continue;
      // At the very end it may still open something, or be half of a closing mark.
      if (isAtEnd && !isInWord) return { open, end: at - left };
      if (canOpen && !(char === '~' && left < 2)) open.push({ mark: char.repeat(left), at: at - left });
    }
  }
}

/** Whether a run of marks between two characters can open and close emphasis. */
function sidesOf(char: string, before: string | undefined, after: string | undefined) {
  const opens = !isBlank(after) && (!isPunctuation(after) || isBlank(before) || isPunctuation(before));
  const closes =
    !isBlank(before) && before !== '[' && (!isPunctuation(before) || isBlank(after) || isPunctuation(after));
  if (char !== '_') return { canOpen: opens, canClose: closes, isInWord: false };
  return {
    canOpen: opens && (!closes || isPunctuation(before)),
    canClose: closes && (!opens || isPunctuation(after)),
    isInWord: closes && !isPunctuation(before),
  };
}

/** Closes open marks with a run of the same character, the innermost first, and gives what is left of the run. */
function closeMarks(open: OpenMark[], char: string, length: number, isAtEnd: boolean): number {
  let left = length;
  while (left > 0) {
    const index = open.findLastIndex(({ mark }) => mark[0] === char);
    const opener = open[index];
    const isHalf = left === 1 && (char === '~' || (isAtEnd && opener?.mark.length === 2));
    if (!opener || isHalf) break;
    const closed = Math.min(2, left, opener.mark.length);
    left -= closed;
    open.length = index;
    if (opener.mark.length > closed) open.push({ mark: opener.mark.slice(closed), at: opener.at });
  }
  return left;
}

// Lines that may still become something else, and would jump.
/** A part of a fence. */
const UNDECIDED_FENCE = /^[ \t>]*(?:`{1,2}|~{1,2})$/;
/** A bullet, number, heading or quote without text; a rule, which may yet underline the text above it. */
const UNDECIDED_BLOCK =
  /^[ \t>]*(?:(?:[-+*]|\d{1,9}[.)])[ \t]+)*(?:-+|=+|[+*]|\d{1,9}[.)]?|#{1,6}|>)?(?:[ \t]+\[(?:[ xX]\]?)?)?[ \t]*$/;

/** Where the head of a table begins whose second line is not complete: until then it is text with bars in it. */
function undecidedTableStart(text: string, lineStart: number): number | undefined {
  const isRow = (line: string) => /^[ \t]*\|/.test(line);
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
  let result = body.slice(0, end);
  for (let last = open.at(-1); last && !result.slice(last.at + last.mark.length).trim(); last = open.at(-1)) {
    result = result.slice(0, last.at);
    open.pop();
  }
  result = result.replace(/(?:(?<=^|\s)[*_~]+\s*)+$/, '');
  if (lineStart < body.length && UNDECIDED_BLOCK.test(result.slice(lineStart))) result = result.slice(0, lineStart);

  const trailing = result.slice(result.trimEnd().length) + text.slice(body.length);
  const shown = open.filter(({ at }) => at < result.length);
  const link = shown.findLast(({ mark }) => mark === '[');
  for (const { mark, at } of shown.reverse()) {
    if (mark === '![') result = result.slice(0, at) + result.slice(at + mark.length);
    else if (mark !== '[') result = result.trimEnd() + mark;
    else if (link?.at === at) result = `${result.trimEnd()}](${INCOMPLETE_LINK_PLACEHOLDER})`;
  }
  return result.trimEnd() + trailing;
}

/** Behind a blank line no mark can be closed any more. */
const endsParagraph = (blanks: string) => /\n\s*\n/.test(blanks);

function endsInFencedCode(text: string): boolean {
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
  return text.slice(0, start) + sanitizeIncompleteMarkdown(text.slice(start, end)) + text.slice(end);
}
