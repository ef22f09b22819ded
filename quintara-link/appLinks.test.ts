/*
 * Checks which texts count as an invitation to connect an account and which ones name a hosted
 * page, including broken and foreign links.
 */
import { isQuintaraAuthLink, parseQuintaraFlowLink } from './appLinks';

test.each([
  ['auth', true],
  [' quintara://auth ', true],
  ['quintara://account/auth/?next=1', true],
  ['authorize', false],
  ['https://example.com/auth', false],
  ['quintara://', false],
  ['  ', false],
  [undefined, false],
])('an invitation to connect an account: %s is %s', (link, expected) => {
  expect(isQuintaraAuthLink(link)).toBe(expected);
});

// In the second row %205%20 is decoded and trimmed to '5', while the empty region and the unlisted
// key are dropped.
test.each([
  ['quintara://deposit', { target: 'deposit', extra: {} }],
  [
    'account-opening/?source=chat&price=%205%20&region=&other=1',
    { target: 'account-opening', extra: { price: '5', source: 'chat' } },
  ],
  ['quintara://deposit/now', undefined],
  ['https://deposit', undefined],
  ['not a link: %', undefined],
  ['', undefined],
])('a hosted page: %s', (link, expected) => {
  expect(parseQuintaraFlowLink(link)).toEqual(expected);
});
