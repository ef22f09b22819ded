import { closeIncompleteInlineMarkdown, INCOMPLETE_LINK_PLACEHOLDER, sanitizeIncompleteMarkdown } from './completion';

test.each([
  ['a **b', 'a **b**'],
  ['a `b', 'a `b`'],
  ['a ~~b ', 'a ~~b~~ '],
  ['*a **b', '*a **b***'],
  ['a ** ', 'a '],
  ['word*', 'word'],
  ['* item', '* item'],
  ['2 * 3', '2 * 3'],
  ['**a *b**', '**a *b**'],
  ['**see [docs](htt', '**see [docs](htt)**'],
  ['`see [docs](htt', '`see [docs](htt`'],
  ['**open\n', '**open\n'],
  ['~~~\n**x', '~~~\n**x'],
  ['\\*x', '\\*x'],
  ['$card$x[a*b]$/card$ c', '$card$x[a*b]$/card$ c'],
])('closes the last line of %j', (text, closed) => {
  expect(closeIncompleteInlineMarkdown(text)).toBe(closed);
});

const LINK = `](${INCOMPLETE_LINK_PLACEHOLDER})`;

test.each([
  ['**a [docs](htt', `**a [docs${LINK}`],
  ['see ![a chart](htt', 'see a chart'],
  ['see [', `see [${LINK}`],
  ['a **b', 'a **b**'],
  ['a ***b', 'a ***b***'],
  ['****', '****'],
  ['- **a\nb', '- **a\nb'],
  ['- **a', '- **a**'],
  ['snake_case', 'snake_case'],
  ['an _it\n\n', 'an _it_\n\n'],
  ['$x _a', '$x _a'],
  ['\\$x _a', '\\$x _a_'],
  ['a `b', 'a `b`'],
  ['```js``', '```js```'],
  ['```js\na `b', '```js\na `b'],
  ['```\nx\n```\n**a __b', '```\nx\n```\n**a __b__'],
  ['~~a', '~~a~~'],
  ['$$a\nb', '$$a\nb\n$$'],
  ['$$a', '$$a$$'],
])('completes %j', (text, completed) => {
  expect(sanitizeIncompleteMarkdown(text)).toBe(completed);
});

test.each(['```py\nself.__x = [1, 2', '~~~\na **b', 'use `a*b` and `x[0`', 'a `**` b'])(
  'adds nothing for marks in the code of %j',
  (text) => expect(sanitizeIncompleteMarkdown(text)).toBe(text),
);
