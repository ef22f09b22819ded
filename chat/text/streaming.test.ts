import type { MarkdownNode, MarkdownRoot } from './markdown/mdast';
import { EMPTY_AST, parseStreamingMarkdownFrame, type StreamingParseCache } from './markdown/parse';
import { type MessageText, readMessage } from './messageText';
import { SAMPLE_ANSWERS } from './sampleAnswers';

const textOf = (node: MarkdownNode): string => node.value ?? (node.children ?? []).map(textOf).join('');

/** The trees that an answer shows while it arrives in pieces of `size` characters. */
function* frames(answer: string, size: number): Generator<{ prefix: string; ast: MarkdownRoot }> {
  let cache: StreamingParseCache = { prefix: '', ast: EMPTY_AST };
  let ast: MarkdownRoot = EMPTY_AST;
  let message: MessageText | undefined;
  for (let end = size; end < answer.length + size; end += size) {
    const prefix = answer.slice(0, end);
    message = readMessage(prefix, { isStreaming: true }, message);
    const [segment] = message.segments;
    if (segment?.kind !== 'text') throw new Error('the samples hold no cards');
    ({ ast, cache } = parseStreamingMarkdownFrame(segment.value, cache, ast));
    yield { prefix, ast };
  }
}

/** The first characters of `shown` that do not occur in `text` in this order. */
function addedTo(text: string, shown: string): string {
  let at = 0;
  for (let index = 0; index < shown.length; index += 1) {
    at = text.indexOf(shown[index]!, at) + 1;
    if (at === 0) return shown.slice(Math.max(0, index - 20), index + 10);
  }
  return '';
}

describe.each(Object.entries(SAMPLE_ANSWERS))('the answer "%s" while it arrives', (_name, answer) => {
  test.each([1, 7])('shows nothing but what has come, in pieces of %i', (size) => {
    for (const { prefix, ast } of frames(answer, size)) {
      expect({ prefix, added: addedTo(prefix, textOf(ast)) }).toEqual({ prefix, added: '' });
    }
  });

  test('shows no half of a mark', () => {
    const proseOf = (node: MarkdownNode): string =>
      node.type === 'code' || node.type === 'inlineCode'
        ? ''
        : (node.value ?? (node.children ?? []).map(proseOf).join('\n'));
    for (const { prefix, ast } of frames(answer, 1)) {
      expect({ prefix, marks: proseOf(ast).match(/[*`|~]|\]\(|incomplete-link|^#|^- /gm) }).toEqual({
        prefix,
        marks: null,
      });
    }
  });
});
