import {
  chatCardIdFromParams,
  notifyChatCardClick,
  notifyChatCardImpression,
  notifyPlaceOrderSuccess,
  setChatCardTracker,
  setPlaceOrderSuccessTracker,
  toChatCardType,
} from './tracking';

test.each([
  ['orderDetail', ' 1, ,2 ', '1,2'],
  ['orderDetail', '[{"orderId":1},{"order_id":null,"id":"b"},3]', '1,b'],
  ['orderDetail', '[{"orderId":1234567890123456789}]', '1234567890123456789'],
  ['orderDetail', '[1,2]', undefined],
  ['aiPortfolio', '{"portfolioId":"p"}', 'p'],
  ['symbol', 'AAPL,AAPL  260117C00150500|OSUSL', 'AAPL,AAPL  260117C00150500|OSUSL'],
  ['userPosition', '100 AAPL,https://evil.example/?a=1', undefined],
  ['placeOrder', '[{"symbol":"Ann owes 5 M"},{"symbol":"BRK.B"}]', 'BRK.B'],
  ['placeOrder', '[{', undefined],
  ['chart', 'report:1', undefined],
])('takes the id of a card "%s" from %j', (type, params, id) => {
  expect(chatCardIdFromParams(type, params)).toBe(id);
});

test('reports an impression once for each card and conversation, and every click', () => {
  const impression = jest.fn();
  const click = jest.fn(() => {
    throw new Error('the tracker fails');
  });
  const card = { card_type: toChatCardType('discovery'), card_id: undefined, conversation_id: 'draft' };
  setChatCardTracker({ impression, click });
  notifyChatCardImpression(card);
  notifyChatCardImpression(card);
  notifyChatCardImpression({ ...card, conversation_id: 'c1' });
  notifyChatCardClick({ ...card, action: 'bind' });
  notifyChatCardClick({ ...card, action: 'bind' });
  expect(impression.mock.calls).toEqual([
    [{ card_type: 'unknown', conversation_id: 'draft' }],
    [{ card_type: 'unknown', conversation_id: 'c1' }],
  ]);
  expect(click).toHaveBeenCalledTimes(2);
});

test('reports a filled order once, even one seen before anybody listened', () => {
  const report = jest.fn();
  notifyPlaceOrderSuccess({ order_id: 'early' });
  setPlaceOrderSuccessTracker(report);
  for (const order_id of ['early', 'o1', 'o1', undefined, undefined]) notifyPlaceOrderSuccess({ order_id });
  expect(report).toHaveBeenCalledTimes(3);
});
