import { fromMarkdown } from 'mdast-util-from-markdown';
import { gfmFromMarkdown } from 'mdast-util-gfm';
import { gfm } from 'micromark-extension-gfm';

import { addMissingMethods, isHermes } from '../phoneEngine';
import { restoreUserMessageStructuredRefs, toUserEditableMessageText } from './editableText';
import type { MarkdownRoot } from './markdown/mdast';
import { EMPTY_CACHE, parseStreamingMarkdownFrame, safeParseMarkdown } from './markdown/streamingParse';
import { type MessageText, readMessage } from './messageText';
import { SAMPLE_ANSWERS } from './sampleAnswers';

export const hermes = true;

type Print = (line: string) => void;

const PIECE = 20;
const clock = () => globalThis.performance?.now?.() ?? Date.now();

function answerOf(kilobytes: number): string {
  const sections = Object.values(SAMPLE_ANSWERS);
  let text = '';
  for (let index = 0; text.length < kilobytes * 1024; index += 1) text += `${sections[index % sections.length]}\n`;
  return text.slice(0, kilobytes * 1024);
}

const list = `Rows:\n\n${Array.from({ length: 100 }, (_, row) => `- **Item ${row}** costs $${row} and \`rises\``).join('\n')}`;
const table = `| Symbol | Price | Note |\n|---|---|---|\n${Array.from({ length: 100 }, (_, row) => `| S${row} | $${row}.50 | **buy** |`).join('\n')}`;

interface Run {
  total: number;
  /** Milliseconds of each piece: for the text, and for its tree. */
  pieces: { text: number; parse: number }[];
  /** How many blocks got a new object, the most for any one piece. */
  changed: number;
}

function stream(answer: string): Run {
  const pieces: Run['pieces'] = [];
  let { ast, cache } = { ast: EMPTY_CACHE.ast, cache: EMPTY_CACHE };
  let message: MessageText | undefined;
  let changed = 0;
  const start = clock();
  for (let end = PIECE; end < answer.length + PIECE; end += PIECE) {
    const begin = clock();
    message = readMessage(answer.slice(0, end), { isStreaming: true }, message);
    const [segment] = message.segments;
    const middle = clock();
    const before: MarkdownRoot = ast;
    if (segment?.kind === 'text') ({ ast, cache } = parseStreamingMarkdownFrame(segment.value, cache, ast, segment));
    pieces.push({ text: middle - begin, parse: clock() - middle });
    changed = Math.max(changed, ast.children.filter((node, index) => before.children[index] !== node).length);
  }
  return { total: clock() - start, pieces, changed };
}

const percentile = (values: number[], share: number) =>
  [...values].sort((a, b) => a - b)[Math.floor((values.length - 1) * share)] ?? 0;
const ms = (value: number) => `${value.toFixed(value < 10 ? 2 : 0)} ms`;

function describePieces(pieces: Run['pieces']): string {
  const all = pieces.map(({ text, parse }) => text + parse);
  const [text, parse] = (['text', 'parse'] as const).map((part) =>
    percentile(
      pieces.map((piece) => piece[part]),
      0.5,
    ),
  );
  return `median ${ms(percentile(all, 0.5))} (text ${ms(text!)}, tree ${ms(parse!)}), 95 % ${ms(percentile(all, 0.95))}`;
}

/** Parses the whole text again at each piece; of a long answer only every `step`-th one is measured. */
function reparse(answer: string, step: number): number {
  const start = clock();
  for (let end = PIECE; end < answer.length + PIECE; end += PIECE * step) safeParseMarkdown(answer.slice(0, end));
  return (clock() - start) * step;
}

function benchWholeParse(print: Print) {
  const judge = (text: string) =>
    fromMarkdown(text, { extensions: [gfm({ singleTilde: false })], mdastExtensions: [gfmFromMarkdown()] });
  for (const size of [5, 20]) {
    const answer = answerOf(size);
    const timeOf = (parse: (text: string) => unknown) => {
      parse(answer);
      const start = clock();
      for (let round = 0; round < 5; round += 1) parse(answer);
      return (clock() - start) / 5;
    };
    const [own, other] = [timeOf(safeParseMarkdown), timeOf(judge)];
    print(
      `one whole parse of ${size} KB: ${ms(own)}, mdast-util-from-markdown ${ms(other)} (${(other / own).toFixed(1)} times)`,
    );
  }
}

const repeated = (unit: string) => unit.repeat((50 * 1024) / unit.length);

/** Texts on which a careless pattern takes seconds. */
const HARD_TEXTS = {
  'open cards': repeated('$card$a['),
  'open addresses': repeated('[a]( '),
  'an address of blanks': `[a](${repeated(' ')}b`,
  links: repeated('[a](b) '),
  'loose stars': `a${repeated(' *')} b`,
  'a line of blanks': `a\n${repeated(' ')}b`,
  brackets: repeated('['),
  'bars in code': repeated('`|'),
  'open deep links': repeated('$d$'),
  'open formulas': repeated('\\('),
  'nested fractions': `$$${repeated('\\frac{')}`,
  'nested stars': `${'*'.repeat(2000)}a${'*'.repeat(2000)}`,
};

const READINGS: Record<string, (text: string) => unknown> = {
  streaming: (text) =>
    readMessage(text, { isStreaming: true }).segments.map(
      (segment) => segment.kind === 'text' && parseStreamingMarkdownFrame(segment.value, EMPTY_CACHE),
    ),
  finished: (text) =>
    readMessage(text, {}).segments.map((segment) => segment.kind === 'text' && safeParseMarkdown(segment.value)),
  edited: (text) => restoreUserMessageStructuredRefs(text, toUserEditableMessageText(text)),
};

function benchHardTexts(print: Print) {
  for (const [name, text] of Object.entries(HARD_TEXTS)) {
    const times = Object.entries(READINGS).map(([reading, read]) => {
      const rounds = [1, 2, 3].map(() => {
        const start = clock();
        read(text);
        return clock() - start;
      });
      return `${reading} ${ms(Math.min(...rounds))}`;
    });
    print(`${name} (at most 100 ms): ${times.join(', ')}`);
  }
}

export function bench(print: Print) {
  addMissingMethods();
  stream(answerOf(5));
  benchWholeParse(print);
  if (!isHermes) benchHardTexts(print);
  for (const size of [5, 20, 80]) {
    const answer = answerOf(size);
    const { total, pieces, changed } = stream(answer);
    const fifth = Math.floor(pieces.length / 5);
    // Half an hour of work for the phone's engine.
    const again = isHermes ? '' : `, parsed whole each time ${ms(reparse(answer, size / 5))}`;
    print(`${size} KB in ${pieces.length} pieces: ${ms(total)}${again}; at most ${changed} blocks new for one piece`);
    print(`  first fifth: ${describePieces(pieces.slice(0, fifth))}`);
    print(`  last fifth:  ${describePieces(pieces.slice(-fifth))}`);
  }
  for (const [name, answer] of Object.entries({ list, table })) {
    const { pieces } = stream(answer);
    print(`one ${name} of 100 rows, last fifth: ${describePieces(pieces.slice(-Math.floor(pieces.length / 5)))}`);
  }
}
