import { fencedBlocks, INLINE_STARTS, inlineStart, type Range } from './blockStructure';
import { operatorStars } from './markdown/operatorStars';
import { CARD_OPENER, markerRanges } from './markers';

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
  const cards = markerRanges(text, CARD_OPENER);
  const firstWord = lineStart + text.slice(lineStart).search(/\S/);
  let nextCard = 0;
  let at = lineStart;
  while (at < text.length) {
    const char = text[at];
    while (cards[nextCard] && cards[nextCard]![1] <= at) nextCard += 1;
    const card = cards[nextCard];
    if (card && card[0] <= at) {
      at = card[1];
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
      const isBullet = text[at + 1] === ' ' && at === firstWord;
      const isBetweenBlanks = isBlank(at > lineStart ? text[at - 1] : undefined) && isBlank(text[at + 1]);
      if (char === '*' && !isBullet && !isBetweenBlanks) toggle('*', at);
      at += 1;
    }
  }
  return open;
}

/** Whether the last line ends in the address of a link, which holds neither a blank nor ")". */
function endsInAddress(text: string): boolean {
  let start = text.length;
  while (start > 0 && !/[)\s]/.test(text[start - 1]!)) start -= 1;
  const lineStart = text.lastIndexOf('\n') + 1;
  const labels = text.slice(lineStart).matchAll(/\[[^\]]*(\]\()?/g);
  return Array.from(labels).some((label) => label[1] && lineStart + label.index + label[0].length >= start);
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
  const hasOpenLink = !open.some(({ mark }) => mark === '`') && endsInAddress(body);
  const closers = open.map(({ mark }) => mark).reverse();
  return body + (hasOpenLink ? ')' : '') + closers.join('') + result.slice(body.length);
}

/** Dots in place of the characters, so that no marks and brackets are found there. */
const hide = (text: string) => text.replace(/[^\n]/g, '.');

function hideCode(text: string): string {
  let result = text;
  for (const [start, end] of fencedBlocks(text).blocks) {
    result = result.slice(0, start) + hide(result.slice(start, end)) + result.slice(end);
  }
  return result
    .split(INLINE_STARTS)
    .map((piece) => piece.replace(/(?<![\\`])(`+)(?!`)[\s\S]*?[^`]\1(?!`)/g, hide))
    .join('');
}

/** A text that is being completed, and the same text with its code hidden, in which marks are looked for. */
interface Draft {
  text: string;
  plain: string;
}

/** The same change to both texts. */
const changed = ({ text, plain }: Draft, change: (value: string) => string): Draft => ({
  text: change(text),
  plain: change(plain),
});

const inserted = (draft: Draft, closer: string, at = draft.text.length) =>
  changed(draft, (value) => value.slice(0, at) + closer + value.slice(at));

const isEmptyContent = (text: string) => /^[\s_~*`]*$/.test(text);
const count = (text: string, mark: string) => text.split(mark).length - 1;

/** What follows an open mark for code is code: nothing else in it needs completion. */
function closeInlineCode(draft: Draft, mayClose: boolean): Draft {
  const from = inlineStart(draft.text);
  const paragraph = draft.plain.slice(from);
  const runs = paragraph.match(/(?<![\\`])`+/g);
  if (!runs || isEmptyContent(paragraph.slice(paragraph.lastIndexOf('`') + 1))) return draft;
  const isOdd = runs.join('').length % 2 === 1 && runs.every((run) => run.length < 3);
  const { text, plain } = isOdd && mayClose ? inserted(draft, '`') : draft;
  const openAt = from + paragraph.search(/(?<!\\)`/);
  return { text, plain: plain.slice(0, openAt) + hide(plain.slice(openAt)) };
}

/** The label of the first link whose address has begun and runs to the end of the text. */
function labelOfOpenAddress(text: string): Range | undefined {
  for (let end = text.indexOf('](', text.lastIndexOf(')')); end >= 0; end = text.indexOf('](', end + 1)) {
    const from = end > 0 ? text.lastIndexOf(']', end - 1) + 1 : 0;
    const bracket = text.slice(from, Math.max(from, end - 1)).indexOf('[');
    if (bracket >= 0 && end + 2 < text.length) return [from + bracket + 1, end];
  }
  return undefined;
}

/** A link gets the address of a half-written one, of an image its words stay. */
function closeLink(draft: Draft): Draft {
  const { plain } = draft;
  const label = labelOfOpenAddress(plain);
  if (label) {
    const [start, end] = label;
    const isImage = plain[start - 2] === '!';
    return changed(draft, (value) =>
      isImage ? value.slice(0, start - 2) + value.slice(start, end) : value.slice(0, end) + LINK_END,
    );
  }
  const open = plain.indexOf('[', plain.lastIndexOf(']') + 1);
  if (open < 0) return draft;
  if (plain[open - 1] !== '!') return inserted(draft, LINK_END);
  return changed(draft, (value) => value.slice(0, open - 1) + value.slice(open + 1));
}

/** Completes half-written links, images and marks by counting them over the whole text, code left out. */
export function sanitizeIncompleteMarkdown(text: string): string {
  return typeof text === 'string' && text ? completeByCounting(text, text) : text;
}

/** The same for a text in which the stars of products and powers are no marks. */
export function sanitizeAroundProducts(text: string): string {
  const operators = operatorStars(text);
  return completeByCounting(
    text,
    text.replace(/\*+/g, (stars, at: number) => (operators.has(at) ? hide(stars) : stars)),
  );
}

function completeByCounting(text: string, counted: string): string {
  if (/^```[^`\n]+``$/.test(text)) return `${text}\``;
  if (fencedBlocks(text).open) return text;

  // Beside a finished code block these marks stay as they are.
  const hasCodeBlock = text.includes('```') && count(text, '```') % 2 === 0 && text.includes('\n');
  const hasCode = text.includes('`') || text.includes('~~~');
  let draft: Draft = { text, plain: hasCode ? hideCode(counted) : counted };
  draft = closeLink(closeInlineCode(draft, !hasCodeBlock));
  if (draft.text.endsWith(LINK_END)) return draft.text;

  const close = (mark: string, isOpen: boolean, at?: number) => {
    if (isOpen) draft = inserted(draft, mark, at);
  };
  close('***', !hasCodeBlock && isTripleStarOpen(draft.plain));
  close('**', !hasCodeBlock && isDoubleOpen(draft.plain, '**') && !isOpenListItem(draft.plain, '**'));
  close('__', isDoubleOpen(draft.plain, '__') && !isOpenListItem(draft.plain, '__'));
  close('*', !hasCodeBlock && hasOpenLoneStar(draft.plain));
  close('_', !hasCodeBlock && hasOpenLoneUnderscore(draft.plain), /(?<!\n)\n*$/.exec(draft.plain)!.index);
  close('~~', isDoubleOpen(draft.plain, '~~'));
  const { plain } = draft;
  const isMultiline = plain.includes('\n', plain.indexOf('$$')) && !plain.endsWith('\n');
  close(isMultiline ? '\n$$' : '$$', count(plain, '$$') % 2 === 1);
  return draft.text;
}

/** The length of the last run of `char`, 0 for one that nothing follows. */
function lastRunLength(text: string, char: string): number {
  const end = text.lastIndexOf(char) + 1;
  if (isEmptyContent(text.slice(end))) return 0;
  let start = end;
  while (start > 0 && text[start - 1] === char) start -= 1;
  return end - start;
}

function isTripleStarOpen(text: string): boolean {
  const triples = (text.match(/\*{3,}/g) ?? []).reduce((sum, run) => sum + Math.floor(run.length / 3), 0);
  return triples % 2 === 1 && lastRunLength(text, '*') >= 3;
}

const isDoubleOpen = (text: string, mark: '**' | '__' | '~~') =>
  count(text, mark) % 2 === 1 && lastRunLength(text, mark[0]!) >= 2;

/** A list item that begins with the mark and goes on in the next line may be two items: it stays as it is. */
function isOpenListItem(text: string, mark: '**' | '__'): boolean {
  const at = text.lastIndexOf(mark);
  const line = text.slice(text.lastIndexOf('\n', at) + 1, at);
  return /^\s*[-*+]\s+$/.test(line) && text.includes('\n', at);
}

const isWord = (char: string | undefined) => char !== undefined && /[\p{L}\p{N}_]/u.test(char);

function hasOpenLoneStar(text: string): boolean {
  const first = text.search(/(?<!\*)\*(?!\*)/);
  if (first < 0 || isEmptyContent(text.slice(first + 1))) return false;
  const stars = text.match(/(?<![*\\])\*(?!\*)/g)?.length ?? 0;
  const bullets = text.match(/(?:^|\n)[^\S\n]*\*(?=[ \t])/g)?.length ?? 0;
  return (stars - bullets) % 2 === 1;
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
