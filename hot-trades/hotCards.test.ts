/*
 * Checks how service records become cards, which faults drop one card and which fail the whole
 * list. The fetch tests play a reply through a fake service, while the field tests map a single
 * record directly. The last test covers the prompt and link built for a card.
 */
import { playService } from '@/service/testService';
import { setAuthCredentials } from '@/session/credentials';

import { buildHotCardAskVeltaPrompt, buildQuintaraDeepLink } from './askPrompt';
import { fetchHotCardRecommendations, mapHotCardRecommendation } from './hotCards';

/**
 * The default ids are not blank, so the result is not null unless a test overrides them.
 */
const cardWith = (fields: object) => mapHotCardRecommendation({ feed_id: 'f', newsId: 'n', ...fields })!;

// The fetch refuses to run without a user id, and the failure cases would otherwise fill the
// output with warnings.
beforeAll(() => {
  setAuthCredentials({ userId: '42', token: 'token' });
  jest.spyOn(console, 'warn').mockImplementation(() => {});
});

// The category fits both tech and crypto, and tech wins by its place in the list. The tag keeps
// its outer spaces, while the ids lose theirs.
test('cards with a blank id are dropped alone, and the others keep their order', async () => {
  const good = { feed_id: ' f1 ', newsId: ' n1 ', news_category: ' Crypto Tech ', image: ' ', action: 'neutral' };
  const data = [good, null, { feed_id: 'f2', newsId: ' ' }, { feed_id: 'f4', newsId: 'n4', title: 7 }];
  playService(() => ({ code: 0, data }));
  expect(await fetchHotCardRecommendations()).toMatchObject([
    { id: 'n1', feedId: 'f1', tag: ' CRYPTO TECH ', artTheme: 'tech', coverImageUrl: undefined, userAction: undefined },
    { id: 'n4', tag: ' ', artTheme: 'macro', title: '', stocks: [] },
  ]);
});

// The code '200' is text and fails the strict comparison, though its message is still used. A
// record with no newsId at all rejects the list.
test.each([
  [{ code: '200', message: 'not now', data: [] }, 'not now'],
  ['no envelope', 'Failed to fetch hot card recommendations'],
  [null, 'Failed to fetch hot card recommendations'],
  [{ code: 200, data: {} }, 'Invalid hot card recommendations response'],
  [{ code: 200, data: [{ feed_id: 'f1' }] }, 'hot card without an id'],
])('%j is a failure', async (reply, message) => {
  playService(() => reply);
  await expect(fetchHotCardRecommendations()).rejects.toThrow(message);
});

// 9.996 is below 10, so it gets two decimals and rounds to 10.00, while 10 itself gets one. A
// numeric id, a blank name and null give no chip.
test('chips show changes and the captions of options', () => {
  const tag = (tagId: unknown, changePercent?: number) => ({ tagId, name: 'Name', changePercent });
  const options = [tag('AAPL  990117C00150500|OSUSL', 10), tag('AAPL  990117P00150000|OSUSS')];
  const tags = [tag(' A ', 9.996), tag('B', -0.004), ...options, tag(7), { tagId: 'C', name: ' ' }, null];
  expect(cardWith({ tags }).stocks).toMatchObject([
    { symbol: 'A', ticker: 'A', change: '+10.00%', up: true },
    { change: '-0.00%', up: false },
    { ticker: 'AAPL Over 150.5 · 99/01/17', change: '+10.0%' },
    { ticker: 'AAPL Buy at 150 · 99/01/17', change: '—', up: true },
  ]);
});

// An unreadable time, such as 30 February, falls back to the effective time: 5 seconds, so 5000
// ms. Zero is a real time and does not fall back.
test.each([
  [1.7e9, 1.7e12],
  [' 1700000000000 ', 1.7e12],
  [0, 0],
  ['2023-11-15T06:13:20+0800', 1.7e12],
  ['2023-02-30', 5000],
  ['March 7', 5000],
  [' ', 5000],
])('the release time %j is %d', (releaseTime, time) => {
  expect(cardWith({ releaseTime, effective_time: 5 }).releaseTimeMs).toBe(time);
});

// Brackets in the title are escaped, and the parenthesis in the id becomes %29, so neither closes
// the link early.
test('neither title nor id can break out of the link in the prompt', () => {
  expect(buildHotCardAskVeltaPrompt({ title: ' *Chips* [up] (Q4) ', feedId: 'f) 1' })).toBe(
    'Give me a full breakdown of this trading hotspot: [*Chips* \\[up\\] \\(Q4\\)](quintara://client/deeplink?target=stravDetail&feedId=f%29+1)',
  );
  // A url is encoded twice: the colon becomes %3A and then %253A.
  expect(buildQuintaraDeepLink('web', { url: 'http://a' })).toMatch(/\?target=web&url=http%253A%252F%252Fa$/);
});
