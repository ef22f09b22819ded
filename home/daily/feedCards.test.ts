import { recordReports } from '@/analytics/testClient';
import { playService } from '@/service/testService';
import { setAuthCredentials } from '@/session/credentials';

import { fetchFeedCards, mapFeedCards } from './feedCards';
import { trackDailyCardActionClick, trackDailyCardClickAction, trackDailyCardImpression } from './tracking';

beforeAll(() => {
  setAuthCredentials({ userId: '42', token: 'token' });
  jest.spyOn(console, 'warn').mockImplementation(() => {});
});

test('a bad entry is skipped, a bad field is empty, and the others keep their place', async () => {
  playService(() => ({ code: 0, data: [null, { title: 7, symbol: ['A', 1], actions: { Buy: 'Buy?', Bad: {} } }] }));
  expect(await fetchFeedCards()).toEqual([
    { id: 1, title: '', content: '', symbol: ['A'], ask_prompt: {}, actions: { Buy: 'Buy?' } },
  ]);
});

test.each([
  [{ code: '200', message: 'not now', data: [] }, 'not now'],
  [{ code: 5, message: '' }, 'Failed to fetch feed cards'],
  [null, 'Failed to fetch feed cards'],
  [{ code: 200, data: null }, 'Invalid feed cards response'],
])('%j is a failure', async (reply, message) => {
  playService(() => reply);
  await expect(fetchFeedCards()).rejects.toThrow(message);
});

test('each kind of card has its own reports, and an unknown kind only its clicks', () => {
  const { events } = recordReports();
  const cards = mapFeedCards([
    { tag: 'daily_report_card', card_form: '', event_types: [] },
    { tag: 'investor_education_card', card_form: 'concept', card_time: new Date(2025, 2, 5, 9).getTime() },
    { tag: 'other' },
  ]);
  for (const card of cards) trackDailyCardImpression(card, cards);
  for (const card of cards) trackDailyCardActionClick(card, { buttonText: 'Trim', actionIndex: 1 });
  trackDailyCardClickAction(cards[2]!, cards, 'next');
  expect(events).toMatchObject([
    ['morning_card_impression', { event_type: [], card_id: '0', card_position: 1 }],
    ['edu_card_impression', { card_form: 'concept', push_date: '2025-03-05', card_position: 2 }],
    ['morning_card_action_click', { button_text: 'Trim', index: 2 }],
    ['edu_card_action_click', { card_form: 'concept' }],
    ['daily_card_click', { card_form: 'morning', action: 'next', card_index: 3 }],
  ]);
  expect(events[0]?.[1]).not.toHaveProperty('form');
});
