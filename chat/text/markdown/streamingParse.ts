import { beginsWith } from '../blockStructure';
import { completeLastBlock } from '../streamingText';
import { type MarkdownNode, type MarkdownRoot, parseMdast } from './mdast';

export const EMPTY_AST: MarkdownRoot = { type: 'root', children: [] };

/** The part of a growing text that is parsed for good; `prefix` ends where a block begins. */
export interface StreamingParseCache {
  prefix: string;
  ast: MarkdownRoot;
}

export interface StreamingFrame {
  ast: MarkdownRoot;
  cache: StreamingParseCache;
}

export const EMPTY_CACHE: StreamingParseCache = { prefix: '', ast: EMPTY_AST };

const rootOf = (...children: MarkdownNode[]): MarkdownRoot => ({ type: 'root', children });

/** Parses the end of a growing text. */
export function parseMarkdown(text: string): MarkdownRoot {
  return parseMdast(completeLastBlock(text), { growing: true });
}

function orEmpty(parse: () => MarkdownRoot): MarkdownRoot {
  try {
    return parse();
  } catch {
    return EMPTY_AST;
  }
}

export const parseEscapedMarkdown = (text: string) => orEmpty(() => parseMarkdown(text));
export const parseFinalMarkdown = (text: string) => orEmpty(() => parseMdast(text));
export const safeParseMarkdown = (text: string) => parseFinalMarkdown(escapeTablePipesInInlineCode(text));

/** A bar in inline code would end the table cell that the code stands in. */
export const escapeTablePipesInInlineCode = (text: string): string => escapeLines(text, false).text;

/** Lines within a fence stay as they are; `isFenced` tells whether the text begins, and ends, in one. */
function escapeLines(text: string, isFenced: boolean): { text: string; isFenced: boolean } {
  let result = '';
  let copied = 0;
  let fenced = isFenced;
  // Lines without a backtick or tilde can neither change nor open a fence.
  const marks = /[`~]/g;
  for (let mark = marks.exec(text); mark; mark = marks.exec(text)) {
    const start = text.lastIndexOf('\n', mark.index) + 1;
    const lineFeed = text.indexOf('\n', mark.index);
    const end = lineFeed < 0 ? text.length : lineFeed;
    const line = text.slice(start, end);
    if (/^\s*(?:`{3}|~{3})/.test(line)) {
      fenced = !fenced;
    } else if (!fenced && line.includes('|') && line.includes('`')) {
      result += text.slice(copied, start) + escapePipes(line);
      copied = end;
    }
    marks.lastIndex = end;
  }
  return { text: result + text.slice(copied), isFenced: fenced };
}

function escapePipes(line: string): string {
  const inCode: number[] = [];
  let hasCellBorder = false;
  let codeFence = 0;
  for (let at = 0; at < line.length; at += 1) {
    if (line[at] === '`') {
      const start = at;
      while (line[at + 1] === '`') at += 1;
      const length = at + 1 - start;
      if (codeFence === length) codeFence = 0;
      else if (codeFence === 0 && line.includes('`'.repeat(length), at + 1)) codeFence = length;
    } else if (line[at] === '|' && /(?:^|[^\\])(?:\\\\)*$/.test(line.slice(0, at))) {
      if (codeFence > 0) inCode.push(at);
      else hasCellBorder = true;
    }
  }
  if (!hasCellBorder) return line;
  return inCode.reduceRight((escaped, at) => `${escaped.slice(0, at)}\\${escaped.slice(at)}`, line);
}

/** Whether a line beginning at `offset` surely opens a new block. */
export function isBlockLineStart(text: string, offset: number): boolean {
  const first = text[offset];
  if (first === '#') return /^#{1,6}[ \t]/.test(text.slice(offset, offset + 7));
  if (text.startsWith('```', offset) || text.startsWith('~~~', offset)) return true;
  if (first === undefined || !/[-*_\s]/.test(first)) return false;
  const lineFeed = text.indexOf('\n', offset);
  const line = text.slice(offset, lineFeed < 0 ? text.length : lineFeed);
  if (!/^(?:\s*-){3,}\s*$|^(?:\s*\*){3,}\s*$|^(?:\s*_){3,}\s*$/.test(line)) return false;
  // Dashes under a line of text make it a heading.
  if (!line.trimStart().startsWith('-') || offset === 0) return true;
  return !text.slice(text.lastIndexOf('\n', offset - 2) + 1, offset - 1).trim();
}

/** Start of the last line that surely begins a new block outside fenced code, 0 when there is none. */
export function findLastSafeBlockBoundary(text: string): number {
  let boundary = 0;
  let fence = '';
  const stops = /[`~\n]/g;
  for (let stop = stops.exec(text); stop; stop = stops.exec(text)) {
    const at = stop.index;
    const char = stop[0];
    if (char !== '\n') {
      let end = at + 1;
      while (text[end] === char) end += 1;
      const isFence = end - at >= 3 && /^ {0,3}$/.test(text.slice(text.lastIndexOf('\n', at) + 1, at));
      if (isFence && !fence) fence = text.slice(at, end);
      else if (isFence && text.startsWith(fence, at)) fence = '';
      stops.lastIndex = end;
    } else if (!fence && text[at + 1] === '\n') {
      boundary = at + 2;
      stops.lastIndex = boundary;
    } else if (!fence && isBlockLineStart(text, at + 1)) {
      boundary = at + 1;
    }
  }
  return boundary;
}

/** The text as it came, up to a safe boundary, and whether the escaping of bars is within a fence there. */
interface Settled {
  text: string;
  isFenced: boolean;
}

const NOTHING_SETTLED: Settled = { text: '', isFenced: false };

/** Beside the caches that end at a safe boundary: a frame looks only at what stands behind it. */
const settledTexts = new WeakMap<StreamingParseCache, Settled>();

function settledPart(text: string, cache: StreamingParseCache): Settled {
  const settled = settledTexts.get(cache);
  if (!settled || !beginsWith(text, settled.text)) return NOTHING_SETTLED;
  // "***" begins a block, "***bold" does not: the line behind the boundary may have changed its nature.
  const isStillBoundary =
    /(?:^|[^\n])\n\n$/.test(settled.text.slice(-3)) || isBlockLineStart(text, settled.text.length);
  return isStillBoundary ? settled : NOTHING_SETTLED;
}

function cacheUpTo(prefix: string, cache: StreamingParseCache): StreamingParseCache {
  if (prefix === cache.prefix) return cache;
  const isLonger = cache.prefix !== '' && beginsWith(prefix, cache.prefix);
  return isLonger
    ? { prefix, ast: rootOf(...cache.ast.children, ...parseFinalMarkdown(prefix.slice(cache.prefix.length)).children) }
    : { prefix, ast: parseFinalMarkdown(prefix) };
}

/** The frame of a text without a safe boundary: all blocks but the last go into the cache. */
function frameWithoutBoundary(text: string, cache: StreamingParseCache): StreamingFrame {
  const known = cache.prefix !== '' && text.startsWith(cache.prefix) ? cache : EMPTY_CACHE;
  if (known !== EMPTY_CACHE && text === known.prefix) return { ast: known.ast, cache };
  const rest = text.slice(known.prefix.length);
  const { children } = parseEscapedMarkdown(rest);
  const last = children.at(-1);
  if (!last) return text.trim() ? { ast: cache.ast, cache } : { ast: EMPTY_AST, cache: EMPTY_CACHE };
  const start = last.position?.start.offset ?? 0;
  if (children.length === 1 || start <= 0) return { ast: rootOf(...known.ast.children, ...children), cache: known };
  const next = {
    prefix: known.prefix + rest.slice(0, start),
    ast: rootOf(...known.ast.children, ...children.slice(0, -1)),
  };
  return { ast: rootOf(...next.ast.children, last), cache: next };
}

/** Parses only what is new since the last frame; blocks that are complete keep their node objects. */
export function parseStreamingMarkdownFrame(
  text: string,
  cache: StreamingParseCache,
  previous?: MarkdownRoot | null,
): StreamingFrame {
  const settled = settledPart(text, cache);
  const rest = text.slice(settled.text.length);
  const boundary = findLastSafeBlockBoundary(rest);
  let frame: StreamingFrame;
  if (settled !== NOTHING_SETTLED || boundary > 0) {
    const added = escapeLines(rest.slice(0, boundary), settled.isFenced);
    const next = cacheUpTo(settled === NOTHING_SETTLED ? added.text : cache.prefix + added.text, cache);
    settledTexts.set(next, { text: text.slice(0, settled.text.length + boundary), isFenced: added.isFenced });
    const tail = parseEscapedMarkdown(escapeLines(rest.slice(boundary), added.isFenced).text);
    frame = { ast: rootOf(...next.ast.children, ...tail.children), cache: next };
  } else {
    frame = frameWithoutBoundary(escapeTablePipesInInlineCode(text), cache);
  }
  return { ast: stabilizeStreamingAst(previous, frame.ast), cache: frame.cache };
}

/** What a node shows, as far as list items and table rows are told apart by it. */
export function nodeSignature(node: MarkdownNode | null | undefined): string {
  if (!node || typeof node !== 'object') return '';
  if (node.type === 'text') return `t:${node.value ?? ''}`;
  if (node.type === 'inlineCode') return `c:${node.value ?? ''}`;
  const children = () => `[${node.children!.map(nodeSignature).join(',')}]`;
  if (node.type === 'link') return `a:${node.url ?? ''}${node.children ? children() : '[]'}`;
  return (node.type ?? '?') + (Array.isArray(node.children) ? children() : '');
}

/** Lets the items or rows of the last block that did not change keep their objects. */
export function stabilizeStreamingAst(previous: MarkdownRoot | null | undefined, next: MarkdownRoot): MarkdownRoot {
  const before = previous?.children.at(-1);
  const last = next.children.at(-1);
  if (!before || !last || before.type !== last.type || (last.type !== 'list' && last.type !== 'table')) return next;

  const [old, fresh] = [before.children ?? [], last.children ?? []];
  let same = 0;
  while (same < fresh.length && same < old.length && nodeSignature(old[same]) === nodeSignature(fresh[same])) same += 1;
  if (fresh.every((child, index) => index >= same || child === old[index])) return next;
  const merged = { ...last, children: [...old.slice(0, same), ...fresh.slice(same)] };
  return rootOf(...next.children.slice(0, -1), merged);
}
