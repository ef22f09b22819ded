import { resolveVeltaSearchSelection } from './searchSelection';

test.each([
  [{ id: ' a_b_c ' }, { chatId: 'a_b', blockId: 'c' }],
  [{ id: 'a' }, { chatId: 'a' }],
  [{ id: '_a' }, null],
  [{ id: 'a_' }, null],
  [{}, null],
  [
    { id: 'a', url: 'https://velta.example/Chats/c/Blocks/b?from=search' },
    { chatId: 'c', blockId: 'b' },
  ],
  [{ url: '/chat/c%2F1#end' }, { chatId: 'c%2F1' }],
  [{ url: 'open?chat_id=c&block_id= b ' }, { chatId: 'c', blockId: 'b' }],
  [{ url: '/open?chatId=&chat_id=c' }, null],
  [{ id: 'a', url: 'http://[' }, { chatId: 'a' }],
])('%j leads to %j', (hit, selection) => {
  expect(resolveVeltaSearchSelection(hit)).toEqual(selection);
});
