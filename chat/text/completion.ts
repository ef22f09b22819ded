import { fencedBlocks, INLINE_STARTS, inlineStart } from './blockStructure';
import { CARD_MARKER_REGEX } from './markers';

/** Address of a link that is still being written. It is drawn as plain text. */
export const INCOMPLETE_LINK_PLACEHOLDER = 'unfinished:incomplete-link';

const LINK_END = `](${INCOMPLETE_LINK_PLACEHOLDER})`;

interface OpenMark {
  mark: '**' | '*' | '~~' | '`';
  at: number;
}

/** The marks that the line beginning at `lineStart` leaves open, outermost first. */
function openMarks(text: string, lineStart: number): OpenMark[] {
  const open: OpenMark[] = [];
  const toggle = (mark: OpenMark['mark'], at: number) => {
    const opened = open.map((entry) => entry.mark).lastIndexOf(mark);
    if (opened >= 0) open.length = opened;
    else open.push({ mark, at });
  };
  const isBlank = (char: string | undefined) => char === undefined || /\s/.test(char);
  // Only a card that ends on this line can reach into it.
  const cards = text.includes('$/card$', lineStart) ? [...text.matchAll(CARD_MARKER_REGEX)] : [];
  let at = lineStart;
  while (at < text.length) {
    const char = text[at];
    const card = cards.find(({ 0: marker, index }) => index <= at && at < index + marker.length);
    if (card) {
      at = card.index + card[0].length;
    } else if (char === '`') {
      toggle('`', at);
      at += 1;
    } else if (open.at(-1)?.mark === '`') {
      at += 1;
    } else if (char === '\\') {
      at += 2;
    } else if (text.startsWith('**', at) || text.startsWith('~~', at)) {
      toggle(char === '*' ? '**' : '~~', at);
      at += 2;
    } else {
      const isBullet = text[at + 1] === ' ' && !text.slice(lineStart, at).trim();
      const isBetweenBlanks = isBlank(at > lineStart ? text[at - 1] : undefined) && isBlank(text[at + 1]);
      if (char === '*' && !isBullet && !isBetweenBlanks) toggle('*', at);
      at += 1;
    }
  }
  return open;
}

/** Closes the marks that the last line of a growing text leaves open. */
export function closeIncompleteInlineMarkdown(text: string): string {
  if (!text) return text;
  const fenceLines = text.match(/^ {0,3}(?:```|~~~)/gm)?.length ?? 0;
  const lineStart = text.lastIndexOf('\n') + 1;
  if (fenceLines % 2 === 1 || lineStart === text.length) return text;

  const open = openMarks(text, lineStart);
  let result = text;
  const last = open.at(-1);
  if (last && !text.slice(last.at + last.mark.length).trim()) {
    result = text.slice(0, last.at);
    open.pop();
  }
  result = result.replace(/(^|\s)(?:\*{1,3}|~{1,2}|`)$/, '$1');
  const body = result.trimEnd();
  const hasOpenLink = !open.some(({ mark }) => mark === '`') && /\[[^\]\n]*\]\([^)\s]*$/.test(body);
  const closers = open.map(({ mark }) => mark).reverse();
  return body + (hasOpenLink ? ')' : '') + closers.join('') + result.slice(body.length);
}

/** Code as dots of the same length, so that marks and brackets in it are not found. */
function hideCode(text: string): string {
  const dots = (code: string) => code.replace(/[^\n]/g, '.');
  let result = text;
  for (const [start, end] of fencedBlocks(text).blocks) {
    result = result.slice(0, start) + dots(result.slice(start, end)) + result.slice(end);
  }
  return result
    .split(INLINE_STARTS)
    .map((piece) => piece.replace(/(?<![\\`])(`+)(?!`)[\s\S]*?[^`]\1(?!`)/g, dots))
    .join('');
}

const isEmptyContent = (text: string) => /^[\s_~*`]*$/.test(text);
const count = (text: string, mark: string) => text.split(mark).length - 1;
/** The last run of `char`, and what follows it. */
function lastRun(text: string, char: string): { length: number; end: number; hasContent: boolean } {
  const end = text.lastIndexOf(char) + 1;
  let start = end;
  while (start > 0 && text[start - 1] === char) start -= 1;
  return { length: end - start, end, hasContent: end > 0 && !isEmptyContent(text.slice(end)) };
}

/** Completes half-written links, images and marks by counting them over the whole text, code left out. */
export function sanitizeIncompleteMarkdown(text: string): string {
  if (typeof text !== 'string' || !text) return text;
  if (/^```[^`\n]+``$/.test(text)) return `${text}\``;
  if (fencedBlocks(text).open) return text;

  let result = text;
  // The same text with its code hidden, in which marks are looked for.
  let plain = text.includes('`') || text.includes('~~~') ? hideCode(text) : text;
  const append = (closer: string, at = result.length) => {
    result = result.slice(0, at) + closer + result.slice(at);
    plain = plain.slice(0, at) + closer + plain.slice(at);
  };

  const hasCodeBlock = text.includes('```') && count(text, '```') % 2 === 0 && text.includes('\n');
  if (plain.includes('`')) {
    // Closed first: the rest of the text is code, so nothing else in it needs completion.
    const from = inlineStart(text);
    const openAt = plain.slice(from).search(/(?<!\\)`/) + from;
    const runs = plain.slice(from).match(/(?<![\\`])`+/g) ?? [];
    const isOpen = runs.length > 0 && !isEmptyContent(plain.slice(plain.lastIndexOf('`') + 1));
    if (isOpen) {
      const isOdd = runs.join('').length % 2 === 1 && runs.every((run) => run.length < 3);
      if (isOdd && !hasCodeBlock) append('`');
      plain = plain.slice(0, openAt) + plain.slice(openAt).replace(/[^\n]/g, '.');
    }
  }

  const link = /(!?)\[([^\]]+)\]\([^)]+$/.exec(plain);
  const unclosed = plain.indexOf('[', plain.lastIndexOf(']') + 1);
  if (link) {
    const labelStart = link.index + link[1]!.length + 1;
    const labelEnd = labelStart + link[2]!.length;
    const [head, from, tail] = link[1] ? [link.index, labelStart, ''] : [labelStart, labelStart, LINK_END];
    result = result.slice(0, head) + result.slice(from, labelEnd) + tail;
    plain = plain.slice(0, head) + plain.slice(from, labelEnd) + tail;
  } else if (unclosed >= 0 && plain[unclosed - 1] === '!') {
    result = result.slice(0, unclosed - 1) + result.slice(unclosed + 1);
    plain = plain.slice(0, unclosed - 1) + plain.slice(unclosed + 1);
  } else if (unclosed >= 0) {
    append(LINK_END);
  }
  if (result.endsWith(LINK_END)) return result;

  if (!hasCodeBlock) completeStars();
  const underscores = lastRun(plain, '_');
  if (underscores.length >= 2 && underscores.hasContent && !isOpenListItem('__') && count(plain, '__') % 2 === 1) {
    append('__');
  }
  if (!hasCodeBlock) {
    if (hasOpenLoneStar(plain)) append('*');
    if (hasOpenLoneUnderscore(plain)) append('_', /\n*$/.exec(plain)!.index);
  }
  const tildes = lastRun(plain, '~');
  if (tildes.length >= 2 && tildes.hasContent && count(plain, '~~') % 2 === 1) append('~~');
  if (count(plain, '$$') % 2 === 1) {
    append(plain.includes('\n', plain.indexOf('$$')) && !plain.endsWith('\n') ? '\n$$' : '$$');
  }
  return result;

  function completeStars() {
    const { length, hasContent } = lastRun(plain, '*');
    const triples = (plain.match(/\*{3,}/g) ?? []).reduce((sum, run) => sum + Math.floor(run.length / 3), 0);
    if (length >= 3 && hasContent && triples % 2 === 1) append('***');
    const stars = lastRun(plain, '*');
    if (stars.length >= 2 && stars.hasContent && !isOpenListItem('**') && count(plain, '**') % 2 === 1) append('**');
  }

  /** A list item that begins with the mark and goes on in the next line may be two items: it stays as it is. */
  function isOpenListItem(mark: '**' | '__') {
    const at = plain.lastIndexOf(mark);
    const line = plain.slice(plain.lastIndexOf('\n', at) + 1, at);
    return /^\s*[-*+]\s+$/.test(line) && plain.includes('\n', at);
  }
}

const isWord = (char: string | undefined) => char !== undefined && /[\p{L}\p{N}_]/u.test(char);

function hasOpenLoneStar(text: string): boolean {
  const first = text.search(/(?<!\*)\*(?!\*)/);
  if (first < 0 || isEmptyContent(text.slice(first + 1))) return false;
  const marks = Array.from(text.matchAll(/(?<![*\\])\*(?!\*)/g)).filter(({ index }) => {
    const isAtStart = !text.slice(text.lastIndexOf('\n', index - 1) + 1, index).trim();
    return !(isAtStart && /[ \t]/.test(text[index + 1] ?? ''));
  });
  return marks.length % 2 === 1;
}

function hasOpenLoneUnderscore(text: string): boolean {
  if (!text.includes('_')) return false;
  const marks: number[] = [];
  let display = false;
  let inline = false;
  for (let at = 0; at < text.length; at += 1) {
    const char = text[at];
    if (char === '\\' && text[at + 1] === '$') {
      at += 1;
    } else if (char === '$' && text[at + 1] === '$') {
      display = !display;
      inline = false;
      at += 1;
    } else if (char === '$') {
      if (!display) inline = !inline;
    } else if (char === '_' && !display && !inline) {
      const [before, after] = [text[at - 1], text[at + 1]];
      const isLone = before !== '_' && after !== '_' && before !== '\\';
      if (isLone && !(isWord(before) && isWord(after))) marks.push(at);
    }
  }
  return marks.length % 2 === 1 && !isEmptyContent(text.slice(marks[0]! + 1));
}
