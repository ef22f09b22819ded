import { readWebAddress, resolveChatLink } from './linkRouting';

test.each([
  ['', undefined],
  ['  ', undefined],
  ['quintara://auth', { kind: 'quintaraAuth' }],
  ['quintara://bind-broker?broker=webull', { kind: 'bindBroker' }],
  [
    'quintara://deposit?currency=USD',
    { kind: 'quintaraFlow', flow: { target: 'deposit', extra: { currency: 'USD' } } },
  ],
  ['https://example.com/find?tag=a%2Bb', { kind: 'web', address: 'https://example.com/find?tag=a%2Bb' }],
  ['HTTPS://example.com/50%', { kind: 'web', address: 'HTTPS://example.com/50%' }],
  ['https%3A%2F%2Fexample.com%2Fa', { kind: 'web', address: 'https://example.com/a' }],
  ['mailto:help@example.com', { kind: 'system', address: 'mailto:help@example.com' }],
])('%s leads to the right place', (url, target) => {
  expect(resolveChatLink(url)).toEqual(target);
});

test('only web pages count as web addresses', () => {
  expect(['javascript%3Aalert(1)', 'velta://oauth', 'x%'].map(readWebAddress)).toEqual([null, null, null]);
});
