import { MAX_NESTING } from './blockStructure';
import { isHalfHtmlTag } from './markdown/htmlTags';
import { operatorStars } from './markdown/operatorStars';
import { runReader } from './markdown/parser';
import { CARD_OPENER, markerRanges } from './markers';

const SPECIAL = /[\\`*_~[\]<]|\$card\$|https?:\/\/|www\./gi;
const CODE_SPAN = /(`+)(?!`)[\s\S]*?[^`]\1(?!`)/y;
const BARE_ADDRESS = /[^\s<>)\]*]+/y;
const LINK_ADDRESS =
  /\]\(\s*(?!\s)(?:<[^<>\n]*>|[^()\s]*(?:\([^()\s]*\)[^()\s]*)*)(?:\s+(?:"[^"]*"|'[^']*'|\([^()]*\)))?\s*\)/y;
/** "$12[1" must not read as $121 until its bracket closes. */
const HALF_CITATION = /\[\^?[\d.,–-]*\^?$/y;
/** The source behind the words of a link. */
const HALF_REFERENCE = /\]\[\^?\d*$/y;
/** In "5手*100股*" another number may follow. */
const UNDECIDED_STAR = /\*(?<![*A-Za-z]\*)$/;
const WORD_CHARACTER = /[^\s\p{P}\p{S}]/u;

function endOfMatch(pattern: RegExp, text: string, at: number): number | undefined {
  pattern.lastIndex = at;
  return pattern.test(text) ? pattern.lastIndex : undefined;
}

/** A run of "*", "_" or "~" as it was written. */
interface Run {
  char: string;
  length: number;
  /** It could open as well as close. */
  isTwoSided: boolean;
}

/** `mark` is what is still open of a run, a run of backticks, "[" or "![". */
export interface OpenMark {
  mark: string;
  at: number;
  run?: Run;
}

const surplusOf = (text: string) => text.split('(').length - text.split(')').length;

/** Tells for places that only move forward whether more round brackets open than close behind them. */
function bracketCounter(text: string): (from: number) => boolean {
  let counted: number | undefined;
  let surplus = 0;
  return (from) => {
    surplus += counted === undefined ? surplusOf(text.slice(from)) : -surplusOf(text.slice(counted, from));
    counted = from;
    return surplus > 0;
  };
}

/**
 * The marks that are still open at the end of a text whose last paragraph begins at `from`, outermost
 * first. `end` is where something begins that is not decided yet: half a mark or tag, or the address of a link.
 */
export function scanMarks(text: string, from: number): { open: OpenMark[]; end: number } {
  let open: OpenMark[] = [];
  let cardEnds: Map<number, number> | undefined;
  let operators: Set<number> | undefined;
  const hasOpenBracket = bracketCounter(text);
  const sidesOfRun = runReader(text);
  let at = from;
  for (;;) {
    if (open.length > MAX_NESTING) open.shift();
    SPECIAL.lastIndex = at;
    const special = SPECIAL.exec(text);
    if (!special) return { open, end: text.length };
    at = special.index;
    const char = special[0];
    if (char === '\\') {
      if (at === text.length - 1) return { open, end: at };
      at += 2;
    } else if (char === '$card$') {
      cardEnds ??= new Map(markerRanges(text, CARD_OPENER));
      at = cardEnds.get(at) ?? at + char.length;
    } else if (char === '<') {
      if (isHalfHtmlTag(text, at)) return { open, end: at };
      at += 1;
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
      if (endOfMatch(HALF_CITATION, text, at)) return { open, end: at };
      const isImage = at > from && text[at - 1] === '!' && text[at - 2] !== '\\';
      open.push(isImage ? { mark: '![', at: at - 1 } : { mark: '[', at });
      at += 1;
    } else if (char === ']') {
      const label = open.findLastIndex(({ mark }) => mark === '[' || mark === '![');
      const addressEnd = label < 0 ? undefined : endOfMatch(LINK_ADDRESS, text, at);
      if (addressEnd !== undefined) {
        const isLink = open[label]!.mark === '[';
        // No link may hold another: brackets around it are text.
        open = open.slice(0, label).filter(({ mark }) => !isLink || mark !== '[');
      } else if (label >= 0) {
        const isHalfLink = text[at + 1] === '(' ? hasOpenBracket(at) : endOfMatch(HALF_REFERENCE, text, at);
        if (at === text.length - 1 || isHalfLink) return { open, end: at };
        open.splice(label, 1);
      }
      at = addressEnd ?? at + 1;
    } else if (char.length > 1) {
      at = endOfMatch(BARE_ADDRESS, text, at) ?? at + char.length;
    } else if (char === '*' && (operators ??= operatorStars(text.replace(UNDECIDED_STAR, ''), from)).has(at)) {
      at += text[at + 1] === '*' ? 2 : 1;
    } else {
      const start = at;
      while (text[at] === char) at += 1;
      const before = text[start - 1] ?? '';
      const { can_open: canOpen, can_close: canClose } = sidesOfRun(start);
      const run = { char, length: at - start, isTwoSided: canOpen && canClose };
      const isAtEnd = at === text.length;
      const left = canClose && before !== '[' ? closeMarks(open, run, isAtEnd) : run.length;
      if (left === 0) continue;
      // At the very end it may still open something, or be half of a closing mark.
      if (isAtEnd && !(char === '_' && WORD_CHARACTER.test(before))) return { open, end: at - left };
      if (canOpen && !(char === '~' && left < 2)) open.push({ mark: char.repeat(left), at: at - left, run });
    }
  }
}

/** Markdown's rule of three: the lone star in "**注意*重点" opens italics, and does not close half of the bold. */
function fits(opener: Run, closer: Run): boolean {
  if (opener.char !== closer.char) return false;
  if (opener.char === '~' || !(opener.isTwoSided || closer.isTwoSided)) return true;
  return (opener.length + closer.length) % 3 !== 0 || closer.length % 3 === 0;
}

/** Closes open marks with a run of the same character, the innermost first, and gives what is left of the run. */
function closeMarks(open: OpenMark[], closer: Run, isAtEnd: boolean): number {
  let left = closer.length;
  while (left > 0) {
    // A run at the end may still grow.
    const index = open.findLastIndex(({ run }) => run && (isAtEnd ? run.char === closer.char : fits(run, closer)));
    const opener = open[index];
    const isHalf = left === 1 && (closer.char === '~' || (isAtEnd && opener?.mark.length === 2));
    if (!opener || isHalf) break;
    const closed = Math.min(2, left, opener.mark.length);
    left -= closed;
    open.length = index;
    if (opener.mark.length > closed) open.push({ ...opener, mark: opener.mark.slice(closed) });
  }
  return left;
}
