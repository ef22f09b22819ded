import type { MarkdownNode } from './mdast';

/** The list or table that a growing text ends in. Only its last two entries can still change. */
export interface OpenBlock {
  /** The text before the last entry. */
  text: string;
  /** Where the last entry but one begins, and how many stand before it. */
  cut: number;
  finished: number;
  /** The two lines that make the rows behind the cut a table again. */
  head: string;
  /** How many blocks the text has. */
  blocks: number;
}

/** Reports the start of each item or row of a top-level block. */
type Parse = (text: string, onEntry: (offset: number) => void) => MarkdownNode[];

export interface ParsedEnd {
  nodes: MarkdownNode[];
  open?: OpenBlock;
}

function headOf(text: string, table: MarkdownNode): string {
  const start = text.lastIndexOf('\n', table.position?.start.offset) + 1;
  return text.slice(start, text.indexOf('\n', text.indexOf('\n', start) + 1) + 1);
}

function parseWhole(text: string, parse: Parse): ParsedEnd {
  const starts: number[] = [];
  const nodes = parse(text, (offset) => starts.push(offset));
  const last = nodes.at(-1);
  const finished = (last?.children?.length ?? 0) - 2;
  // A definition changes links anywhere in the text.
  if ((last?.type !== 'list' && last?.type !== 'table') || finished < 1 || text.includes(']:')) return { nodes };
  const head = last.type === 'table' ? headOf(text, last) : '';
  return {
    nodes,
    open: { text: text.slice(0, starts.at(-1)), cut: starts.at(-2)!, finished, head, blocks: nodes.length },
  };
}

/** Parses the end of a growing text; the finished entries of its open block are taken from the blocks `shown`. */
export function parseGrowingEnd(text: string, parse: Parse, shown: MarkdownNode[], open?: OpenBlock): ParsedEnd {
  if (!open || !text.startsWith(open.text)) return parseWhole(text, parse);
  const rest = text.slice(open.cut);
  const starts: number[] = [];
  const fresh = parse(open.head + rest, (offset) => starts.push(offset - open.head.length + open.cut));
  const block = shown.at(-1)!;
  const entries = fresh[0]?.children?.slice(open.head ? 1 : 0) ?? [];
  if (fresh.length !== 1 || fresh[0]!.type !== block.type || entries.length < 2 || rest.includes(']:')) {
    return parseWhole(text, parse);
  }
  const children = block.children!.slice(0, open.finished).concat(entries);
  return {
    nodes: [...shown.slice(-open.blocks, -1), { ...block, children }],
    open: { ...open, text: text.slice(0, starts.at(-1)), cut: starts.at(-2)!, finished: children.length - 2 },
  };
}
