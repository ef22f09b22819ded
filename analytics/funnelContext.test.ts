import { veltaSensorsContext as context } from './funnelContext';

test('consuming a fact resets it', () => {
  expect(context.consumeChatEntrySource()).toBe('home_input');
  context.setChatEntrySource('skillcard');
  expect([context.consumeChatEntrySource(), context.consumeChatEntrySource()]).toEqual(['skillcard', 'home_input']);
  const ask = { cardId: '1', tag: 't', symbol: 'AAPL' };
  context.setPendingHotCardAsk(ask);
  expect([context.consumePendingHotCardAsk(), context.consumePendingHotCardAsk()]).toEqual([ask, null]);
});

test('the time on the code page is rounded to seconds', () => {
  jest.useFakeTimers({ now: 1_000_000 });
  expect(context.getOtpTimeOnPageSec()).toBe(0);
  context.incrementOtpResendCount();
  context.markOtpPageEnter();
  expect(context.getOtpResendCount()).toBe(1);
  const secondsAt = (now: number) => {
    jest.setSystemTime(now);
    return context.getOtpTimeOnPageSec();
  };
  expect([1_001_499, 1_001_500, 900_000].map(secondsAt)).toEqual([1, 2, 0]);
  context.resetOtpSession();
  expect(context.getOtpResendCount()).toBe(0);
  jest.useRealTimers();
});

test('a prompt key is kept without blanks, counters start where the first report needs them', () => {
  context.setChatInputSource('default_copy', ' hero.1 ');
  expect(context.getChatPromptKey()).toBe('hero.1');
  context.setChatInputSource('voice');
  expect(context.getChatPromptKey()).toBeNull();
  expect([context.nextHotCardSwipeIndex(), context.nextHistoryLoadMorePage()]).toEqual([1, 2]);
});
