import { discoveryFromMessage, toDiscoveryCard } from './discoveryCards';

test.each([
  [{ card_form: 'cash', tag: 'daily_report_card' }, 'cash'],
  [{ card_form: 'alert_card', tag: 'daily_report_card' }, 'focus'],
  [{ card_form: 'alert_card' }, 'alert'],
  [{ card_form: 'review_card' }, 'review'],
  [{}, 'live'],
])('a card with %j is of the kind %s', (record, kind) => {
  expect(toDiscoveryCard(record).kind).toBe(kind);
});

test('a discovery in an answer takes its account from the card, and its question from the actions if need be', () => {
  const card = {
    account_id: 'a1',
    card_type: ' ',
    symbol: ['NVDA', 7],
    ask_prompt: {},
    actions: { Why: 'Why so?', B: 'b' },
  };
  expect(
    discoveryFromMessage(` ${JSON.stringify({ discovery_id: 'd1', account_id: 'other', summary: {}, card })} `),
  ).toEqual({
    discovery_id: 'd1',
    account_id: 'a1',
    status: 'ok',
    attempt: 1,
    stats: { position_count: 0, cash_ratio: '' },
    card: {
      kind: 'live',
      title: '',
      body: '',
      card_id: '',
      tickers: [{ symbol: 'NVDA' }],
      question: 'Why so?',
      askLabel: 'Why',
    },
  });
});

test.each(['', '{', '[]', 'null', '{"discovery_id":""}'])('%j is no discovery', (text) => {
  expect(discoveryFromMessage(text)).toBeUndefined();
});
