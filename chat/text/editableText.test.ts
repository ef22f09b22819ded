import { indexOfRestorableLabel, restoreUserMessageStructuredRefs, toUserEditableMessageText } from './editableText';

const AAPL = '$d$stockDetail&market=US&symbol=AAPL$/d$';
const PRICE = '[$& \\[now\\]](quintara://price)';

test.each([
  [undefined, ''],
  [`News on ${AAPL}`, 'News on AAPL'],
  [`See [the web](https://a.co) and ${PRICE}`, 'See the web and $& [now]'],
])('turns %j into plain text', (stored, plain) => {
  expect(toUserEditableMessageText(stored)).toBe(plain);
});

test.each([
  ['AAPLX, AAPL.US or AAPL?', 'AAPL', 18],
  ['AAPLX', 'AAPL', -1],
  ['买苹果吧', '苹果', 1],
  ['', 'a', -1],
])('finds in %j the label %j', (text, label, index) => {
  expect(indexOfRestorableLabel(text, label)).toBe(index);
});

test.each([
  ['the text around it changed', `News on ${AAPL}`, 'Latest news on AAPL', `Latest news on ${AAPL}`],
  ['its label is gone', `${AAPL} or ${PRICE}`, 'only $& [now]', `only ${PRICE}`],
  ['a web link', '[the web](https://a.co)', 'the web', 'the web'],
  ['the same label twice', `${AAPL} [AAPL](rizuvad://x)`, 'AAPL AAPL AAPL', `${AAPL} [AAPL](rizuvad://x) AAPL`],
  ['a label within another', '[A B](quintara://1) [A](quintara://2)', 'A B', '[A B](quintara://1)'],
  [
    'labels of digits',
    '[long label](quintara://0) [0](quintara://1)',
    'long label 0',
    '[long label](quintara://0) [0](quintara://1)',
  ],
])('puts references back: %s', (_case, source, edited, sent) => {
  expect(restoreUserMessageStructuredRefs(source, edited)).toBe(sent);
});
