import { decideNavigation, mayStayOn, openWalletApp, resolveWalletLaunch } from './navigationPolicy';

const mockOpen = jest.fn();
jest.mock('expo-linking', () => ({ openURL: (address: string) => mockOpen(address) }));
jest.mock('expo-intent-launcher', () => ({}));
jest.mock('expo-constants', () => ({
  __esModule: true,
  default: { expoConfig: { extra: { passThroughDomains: 'bank.example, cards.example' } } },
}));

const INTENT = 'intent://pay/x?a=1#Intent;scheme=ALIPAYS;package=p;S.browser_fallback_url=';

test.each([
  ['alipays://pay?x=1', { target: 'alipays://pay?x=1', fallbackUrl: null }],
  [`${INTENT}https%3A%2F%2Fshop.example%2Fpay;end`, { fallbackUrl: 'https://shop.example/pay' }],
  [`${INTENT}javascript%3Aalert(1);end`, { target: 'alipays://pay/x?a=1', fallbackUrl: null }],
  [`${INTENT}%E0%A4%A;end`, { fallbackUrl: null }],
  ['intent://x#Intent;scheme=one;scheme=two;end', { target: 'two://x' }],
])('%s is for another app', (address, launch) => expect(resolveWalletLaunch(address)).toMatchObject(launch));

test.each(['intent://x#Intent;package=p;end', 'intent://x#Intent;scheme=9pay;end', 'intent://x', 'https://a.example'])(
  '%s names no app',
  (address) => expect(resolveWalletLaunch(address)).toBeNull(),
);

const refusesAll = () => false;

test.each([
  // address, for the top frame, the host allows it, what happens, whether the host was asked
  ['about:blank', true, false, { kind: 'allow' }, false],
  ['BLOB:x', true, false, { kind: 'allow' }, false],
  ['alipay://pay?token=1', true, false, { kind: 'launch', log: '[webview-nav] wallet alipay://pay' }, false],
  ['intent://x#Intent;package=p;end', true, true, { kind: 'refuse', openInSystem: undefined }, true],
  ['velta://quintara/flow/callback?status=success', true, false, { kind: 'refuse', openInSystem: undefined }, true],
  ['velta://home', true, true, { kind: 'refuse', openInSystem: 'velta://home' }, true],
  ['tel:123', true, true, { kind: 'refuse', openInSystem: undefined }, true],
  ['https://acs.bank.example/3ds?pareq=1', true, false, { kind: 'allow' }, false],
  ['https://notbank.example/?code=1', true, false, { kind: 'refuse' }, true],
  ['https://broker.example/a?code=1#b', true, false, { log: '[webview-nav] block https://broker.example/a' }, true],
  ['https://broker.example/a', true, true, { kind: 'allow' }, true],
  ['https://broker.example/frame', false, false, { kind: 'allow' }, false],
])('%s (top frame %s, allowed %s)', (address, isTopFrame, allowed, decision, asked) => {
  const host = jest.fn(() => allowed);
  expect(decideNavigation(address, isTopFrame, host)).toMatchObject(decision);
  expect(host).toHaveBeenCalledTimes(asked ? 1 : 0);
});

test('a page that got somewhere unasked is checked again, payment pages excepted', () => {
  const addresses = ['https://broker.example/a', 'https://cards.example/a', 'about:blank', ''];
  expect(addresses.map((address) => mayStayOn(address, refusesAll))).toEqual([false, true, true, true]);
});

test('addresses that reach into the device are never handed on, and a failed launch is told without its secrets', async () => {
  const warn = jest.spyOn(console, 'warn').mockImplementation(() => {});
  for (const target of ['file:///data/x', 'content://x', 'JavaScript:alert(1)', 'data:text/html,x']) {
    expect(await openWalletApp(target)).toBe(false);
  }
  expect(mockOpen).not.toHaveBeenCalled();
  expect(await openWalletApp('alipays://pay')).toBe(true);
  mockOpen.mockRejectedValue(new Error('No Activity found for alipays://pay?token=secret'));
  expect(await openWalletApp('alipays://pay?token=secret')).toBe(false);
  expect(warn.mock.calls).toEqual([['[wallet] open failed, fall back to H5: alipays://pay', 'Error']]);
});
