/** Start and end of a stretch of text. */
export type Range = [start: number, end: number];

/** What nests deeper is flattened: reading and drawing it would overflow the stack. */
export const MAX_NESTING = 20;

/** Much faster than `startsWith` on long texts: whole stretches of memory are compared. */
export const beginsWith = (text: string, start: string) => text.slice(0, start.length) === start;

/** What may stand before a fence on its line: the marks of the lists and quotes that it is in. */
const CONTAINER_MARKS = /^[ \t>]*(?:(?:[-+*]|\d{1,9}[.)])[ \t]+)*$/;
const CLOSING_LINE = /^[ \t>]*(`{3,}|~{3,})[ \t\r]*$/;

const FENCES = ['```', '~~~'] as const;

/**
 * The fenced code blocks of a text, and whether the last one is still open.
 * Hops from fence to fence, since it runs over the whole answer for each streamed piece.
 */
export function fencedBlocks(text: string): { blocks: Range[]; open: boolean } {
  const blocks: Range[] = [];
  const next = FENCES.map((fence) => text.indexOf(fence));
  let from = 0;
  for (;;) {
    FENCES.forEach((fence, kind) => {
      if (next[kind]! >= 0 && next[kind]! < from) next[kind] = text.indexOf(fence, from);
    });
    const found = next.filter((at) => at >= 0);
    if (found.length === 0) return { blocks, open: false };
    const at = Math.min(...found);
    const char = text[at]!;
    let runEnd = at;
    while (text[runEnd] === char) runEnd += 1;
    const lineStart = text.lastIndexOf('\n', at) + 1;
    const lineEnd = endOfLine(text, runEnd);
    const opens =
      CONTAINER_MARKS.test(text.slice(lineStart, at)) && !(char === '`' && text.slice(runEnd, lineEnd).includes('`'));
    if (!opens) {
      from = runEnd;
      continue;
    }
    const end = endOfBlock(text, lineEnd, text.slice(at, runEnd));
    blocks.push([lineStart, end ?? text.length]);
    if (end === undefined) return { blocks, open: true };
    from = end;
  }
}

function endOfLine(text: string, from: number): number {
  const end = text.indexOf('\n', from);
  return end < 0 ? text.length : end;
}

function endOfBlock(text: string, from: number, fence: string): number | undefined {
  for (let at = text.indexOf(fence, from); at >= 0; at = text.indexOf(fence, at)) {
    const lineEnd = endOfLine(text, at);
    const closing = CLOSING_LINE.exec(text.slice(text.lastIndexOf('\n', at) + 1, lineEnd))?.[1];
    if (closing?.startsWith(fence)) return lineEnd;
    at = lineEnd;
  }
  return undefined;
}

/** How a line begins whose text does not continue that of the line before: a list item, heading, table row or blank line. */
const LINE_OPENING = String.raw`[ \t>]*(?:\r?\n|[-+*][ \t]|\d{1,9}[.)][ \t]|#{1,6}[ \t]|\|)`;
const OPENS_TEXT = new RegExp(`^${LINE_OPENING}`);
/** Splits a text where marks and code spans of one piece end. */
export const INLINE_STARTS = new RegExp(`(?<=\n)(?=${LINE_OPENING})`);

/** Where the paragraph, list item, heading or table row begins that the text ends in. */
export function inlineStart(text: string): number {
  let start = text.lastIndexOf('\n') + 1;
  while (start > 0 && !OPENS_TEXT.test(text.slice(start))) {
    const previous = text.lastIndexOf('\n', start - 2) + 1;
    const line = text.slice(start === 1 ? 0 : previous, start);
    if (!line.trim() || CLOSING_LINE.test(line.trimEnd())) break;
    start = start === 1 ? 0 : previous;
  }
  return start;
}
