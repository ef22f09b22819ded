import {
  beginQueryTurn,
  completeQueryTurn,
  currentQueryTurnIndex,
  entryPointFromEntrySource,
  peekOpenQueryTurn,
  queryTypeFromEntrySource,
  renameQueryTurnConversation,
} from './queryTurns';

test('the turns of a draft go on under the id that the service gives', () => {
  expect(beginQueryTurn('draft-1', 100)).toBe(1);
  renameQueryTurnConversation('draft-1', 'chat-1');
  expect(peekOpenQueryTurn('chat-1', 130)).toEqual({ turn_index: 1, elapsed_ms: 30 });
  expect(completeQueryTurn('chat-1', 150)).toEqual({ turn_index: 1, latency_ms: 50 });
  expect(beginQueryTurn('chat-1', 200)).toBe(2);
  expect(currentQueryTurnIndex('draft-1')).toBeUndefined();
});

test('without an open turn of its own, a conversation completes that of the last one', () => {
  beginQueryTurn('asked-last', 100);
  expect(completeQueryTurn('unknown', 50)).toEqual({ turn_index: 1, latency_ms: 0 });
  expect(completeQueryTurn('asked-last')).toBeUndefined();
  expect(peekOpenQueryTurn('unknown')).toBeUndefined();
});

test('the 51st conversation takes the place of the one counted first', () => {
  for (let index = 0; index < 50; index += 1) beginQueryTurn(`many-${index}`);
  beginQueryTurn('many-0');
  expect(currentQueryTurnIndex('many-0')).toBe(2);
  beginQueryTurn('many-50');
  expect(currentQueryTurnIndex('many-0')).toBeUndefined();
  expect(currentQueryTurnIndex('many-1')).toBe(1);
});

test.each([
  [undefined, undefined, 'free_text', 'btn_send'],
  ['home_input', undefined, 'free_text', 'btn_send'],
  ['skillcard', 'Stock Pick', 'skill_card', 'btn_skill_stock_picker'],
  ['skill_card', 'portfolio-diagnosis', 'skill_card', 'btn_skill_portfolio'],
  ['skillcard', 'photo earnings', 'skill_card', 'btn_skill_hot_trades'],
  ['skillcard', 'dca', 'skill_card', 'btn_skill_card'],
  ['hotcard_ask', undefined, 'hot_card', 'btn_hot_ask_velta'],
  ['daily_card_why', undefined, 'brief_followup', 'btn_brief_ask_why'],
  ['daily_card_cta', undefined, 'brief_followup', 'btn_brief_action'],
  ['daily_card_other', undefined, 'brief_followup', 'btn_send'],
  ['order_confirm', undefined, 'order_confirm', 'btn_order_confirm'],
])('a question from %s (%s) is %s by %s', (source, skill, queryType, entryPoint) => {
  expect(queryTypeFromEntrySource(source)).toBe(queryType);
  expect(entryPointFromEntrySource(source, skill)).toBe(entryPoint);
});
