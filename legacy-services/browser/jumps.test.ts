/*
 * Checks where a jump to a symbol ends up: a new tab on a desktop, the app's link on a phone, or
 * the web page when the app does not answer. A hand-made page replaces the browser's globals, and
 * fake timers make the wait for the app pass at once.
 */
import { jumpToSymbolDetail } from './jumps';

const open = jest.fn();
const fallback = jest.fn();

function pageOf(userAgent: string) {
  const page = { window: { navigator: { userAgent }, location: { href: '' }, open }, document: new EventTarget() };
  return Object.assign(globalThis, page) as typeof page;
}

beforeEach(() => jest.useFakeTimers());

test('a desktop opens the web page of a stock; a Ferrix product has none', () => {
  pageOf('Desktop');
  jumpToSymbolDetail({ market: 'US', symbol: 'AAPL', fallback });
  jumpToSymbolDetail({ market: 'US', symbol: 'AAPL|OS1S', fallback });
  expect(open.mock.calls).toEqual([[expect.stringMatching(/\/stock\/AAPL$/), '_blank']]);
  expect(fallback).toHaveBeenCalledTimes(1);
});

test.each([
  ['takes the link', true, /^quintara:.*stockDetail&market=US&symbol=AAPL$/],
  ['is missing', false, /^https:.*\/stock\/AAPL$/],
])('on a phone whose app %s', (_, leavesPage, address) => {
  const { window, document } = pageOf('Android');
  jumpToSymbolDetail({ market: 'US', symbol: 'AAPL' });
  // This event stops the timer, so the address stays at the app link.
  if (leavesPage) document.dispatchEvent(new Event('visibilitychange'));
  jest.runAllTimers();
  expect(window.location.href).toMatch(address);
});
