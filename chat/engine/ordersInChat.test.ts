import type { BotMessageBlock } from './blocks';
import { asReplaced } from './joinChat';
import { hasNewOrders } from './ordersInChat';

const question = (blockId: string, message: string): BotMessageBlock => ({ blockId, role: 'user', message });
const answer = (blockId: string, message = ''): BotMessageBlock => ({ blockId, role: 'assistant', message });

const [PROPOSED, PLACED] = ['$card$placeOrder[[{"symbol":"AAPL"}]]$/card$', '$card$orderDetail[1001]$/card$'];
const order = [question('q1', 'Buy'), answer('a1', PROPOSED)];
const confirmed = [question('q2', 'Confirm order'), answer('a2', PLACED)];
const lost = [question('own', 'Confirm order'), answer('pending-own')];

test.each<[string, BotMessageBlock[], BotMessageBlock[], boolean]>([
  ['all of them show', [...order, ...confirmed], [...order, ...confirmed], false],
  ['one was placed elsewhere', order, [...order, ...confirmed], true],
  ['one was placed by a question that seems to have failed', [...order, ...lost], [...order, ...confirmed], true],
  ['only words have come', order, [...order, question('q2', 'Why?'), answer('a2', 'So.')], false],
  [
    'a question that seems to have failed was followed by another order',
    [question('own', 'Buy'), answer('pending-own'), question('q3', 'Buy 20'), answer('a3', PROPOSED)],
    [...order, question('q3', 'Buy 20'), answer('a3', PROPOSED)],
    false,
  ],
  [
    'an edit has removed a question whose answer never came here',
    [{ ...question('q2', 'Buy 20'), replaced: asReplaced([question('own', 'Buy'), answer('pending-own')]) }],
    order,
    false,
  ],
])('the chat goes on with orders elsewhere: %s', (_name, list, read, expected) => {
  expect(hasNewOrders(list, read)).toBe(expected);
});
