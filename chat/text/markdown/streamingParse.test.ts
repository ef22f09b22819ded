import { isSameNode, type MarkdownNode } from './mdast';
import {
  EMPTY_AST,
  EMPTY_CACHE,
  escapeTablePipesInInlineCode,
  findLastSafeBlockBoundary,
  parseMarkdown,
  parseStreamingMarkdownFrame,
  type StreamingFrame,
} from './streamingParse';

test.each([
  ['| `a|b` | c |', '| `a\\|b` | c |'],
  ['`a|b`', '`a|b`'],
  ['```\n| `a|b` | c |\n```', '```\n| `a|b` | c |\n```'],
  ['| `a\\|b` | c |', '| `a\\|b` | c |'],
])('keeps the code of %j in one cell', (text, escaped) => {
  expect(escapeTablePipesInInlineCode(text)).toBe(escaped);
});

test.each([
  ['a\n\nb', 3],
  ['a\n\n\n', 3],
  ['a\n# b', 2],
  ['a\n#b', 0],
  ['a\n####### b', 0],
  ['a\n---', 0],
  ['a\n***', 2],
  ['a\n\n```\nx\n\ny', 3],
  ['```\nx\n\n```\n\ny', 12],
])('finds the last safe boundary of %j', (text, boundary) => {
  expect(findLastSafeBlockBoundary(text)).toBe(boundary);
});

function grow(...texts: string[]): StreamingFrame[] {
  let frame: StreamingFrame = { ast: EMPTY_AST, cache: EMPTY_CACHE };
  return texts.map((text) => (frame = parseStreamingMarkdownFrame(text, frame.cache, frame.ast)));
}

test('hands out the nodes of finished blocks again', () => {
  const [first, second, third] = grow('One **a\n\nTwo', 'One **a\n\nTwo more\n\nThr', 'One **a\n\nTwo more\n\nThree');
  expect(second!.ast.children[0]).toBe(first!.ast.children[0]);
  expect(third!.ast.children.slice(0, 2)).toEqual(second!.ast.children.slice(0, 2));
  expect(third!.ast.children[1]).toBe(second!.ast.children[1]);
  expect(first!.ast.children[0]).toMatchObject({ children: [{ type: 'text', value: 'One **a' }] });
});

test('keeps the items of a growing list', () => {
  const [before, after] = grow('- a\n- b\n- c', '- a\n- b\n- c d\n- e').map(({ ast }) => ast.children[0]!.children!);
  expect(after!.map((item, index) => item === before![index])).toEqual([true, true, false, false]);
});

test.each([
  ['a list', 'Rows:\n\n3. a\n4. b **c**\n   - d\n5. e\nf\n6. g\n7. h\n- i\n- j'],
  ['an indented list', 'Rows:\n\n  - a\n  - b\n  - c\n  - d'],
  ['a table', '| a | b |\n|:-|-:|\n| 1 | `x|y` |\n| 2 |\n| 3 | 4 | 5 |\n| 6 | 7 |\n> end'],
  ['code in an item', '- a\n- b\n- c\n  ```\n  x\n  y\n  ```\n- [x] d'],
])('%s that grows is at each step what it is when read at once', (_name, text) => {
  const steps = Array.from(text, (_, index) => text.slice(0, index + 1)).filter((step) => /[\w|`]$/.test(step));
  grow(...steps).forEach(({ ast }, index) => {
    const whole = parseMarkdown(escapeTablePipesInInlineCode(steps[index]!));
    expect([steps[index], isSameNode(ast, whole)]).toEqual([steps[index], true]);
  });
});

test('follows a boundary that turns out to be none, and a text that was replaced', () => {
  const [, bold, other] = grow('x\n\na\n***', 'x\n\na\n***b***', 'y\n\nz');
  expect(bold!.ast.children).toHaveLength(2);
  expect(other!.ast.children).toMatchObject(['y', 'z'].map((value) => ({ children: [{ value }] })));
});

test('keeps the last tree of a text that gives none', () => {
  const [shown, definition, blank] = grow('a', '[a]: ', ' ');
  expect(shown!.ast.children).toHaveLength(1);
  expect(definition!.ast.children).toHaveLength(1);
  expect(blank!.ast).toBe(EMPTY_AST);
});

test('leaves a bare address that is still arriving without a link', () => {
  const urls = (node: MarkdownNode): string[] => [node.url ?? [], (node.children ?? []).map(urls)].flat(3);
  expect(urls(parseMarkdown('see **https://a.co/x'))).toEqual([expect.stringContaining('incomplete-link')]);
  expect(urls(parseMarkdown('see https://a.co/x or'))).toEqual(['https://a.co/x']);
});
