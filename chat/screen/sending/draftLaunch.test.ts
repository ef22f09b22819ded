import { useChatMsgStore } from '@/chat/engine/chatStores';

import { consumePendingDraftLaunch } from './draftLaunch';

const launch = { draftId: 'draft-1', message: 'hello', launchId: 1 };
const park = (next: Partial<typeof launch>) => useChatMsgStore.getState().setPendingDraftLaunch({ ...launch, ...next });

test('a first message is taken once, by its own chat', () => {
  park({});
  expect(consumePendingDraftLaunch('draft-2')).toBeUndefined();
  expect(consumePendingDraftLaunch('draft-1')).toBe('hello');
  expect(useChatMsgStore.getState().pendingDraftLaunch).toBeUndefined();

  park({});
  expect(consumePendingDraftLaunch('draft-1')).toBeUndefined();
  park({ launchId: 2, message: 'again' });
  expect(consumePendingDraftLaunch('draft-1')).toBe('again');
});
