import { useBrokerChatStore } from './brokerChatStore';

const { getState } = useBrokerChatStore;
const tip = (id: string) => ({ id, kind: 'tip' as const, text: id, tone: 'paper' as const });

test('an insert follows the last message, and moves with a new chat to its own id', () => {
  getState().add('draft-1', tip('above'));
  getState().setCount('draft-1', 3);
  getState().add('draft-1', tip('below'));
  getState().add('chat-1', tip('older'), 0);
  getState().migrate('draft-1', 'chat-1');
  getState().update('below', { text: 'changed' });
  expect(getState().entries).toEqual({
    'chat-1': [
      { afterIndex: 0, item: tip('older') },
      { afterIndex: -1, item: tip('above') },
      { afterIndex: 2, item: { ...tip('below'), text: 'changed' } },
    ],
  });
  const before = getState();
  getState().update('nobody', { text: 'x' });
  getState().migrate('empty', 'chat-1');
  expect(getState()).toBe(before);
});
