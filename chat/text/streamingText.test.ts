import { INCOMPLETE_LINK_PLACEHOLDER } from './completion';
import { completeStreamingText, stripIncompleteStreamingMarkers } from './streamingText';

const CARD = '$card$wl[12]$/card$';

test.each([
  ['a $card$wl[1', 'a '],
  ['a $card$wl[1]$/car', 'a '],
  ['a $d$x&symbol=A$/', 'a '],
  ['a $car', 'a '],
  ['costs $', 'costs '],
  [`a ${CARD}`, `a ${CARD}`],
  [`${CARD}$card$wl[`, CARD],
  [`${CARD} $d`, `${CARD} `],
  ['$card$placeOrder[{"a":"$d$x$/d$"', ''],
])('holds back the half marker of %j', (text, shown) => {
  expect(stripIncompleteStreamingMarkers(text)).toBe(shown);
});

const LINK_END = `](${INCOMPLETE_LINK_PLACEHOLDER})`;

test.each([
  ['**see [the docs](https://a.co/b(c)', `**see [the docs${LINK_END}**`],
  ['![chart](https://a.c', 'chart'],
  ['***a _b', '***a _b_***'],
  ['a `b*c', 'a `b*c`'],
  ['Points:\n-', 'Points:\n'],
  ['Points:\n1. a\n2', 'Points:\n1. a\n'],
  ['Points:\n- [x', 'Points:\n'],
  ['a\n\n| b | c |\n|--', 'a\n\n'],
  ['```\n**a\n``', '```\n**a\n'],
  ['$card$x[a*b]$/card$ c*d*', '$card$x[a*b]$/card$ c*d*'],
  ['**open\n\n', '**open\n\n'],
])('shows of %j what is decided', (text, shown) => {
  expect(completeStreamingText(text)).toBe(shown);
});
